using System.Reflection;

namespace Streetlore.Tests;

/// <summary>Each screen that has a template opens in both languages, and takes everything with it when it leaves.</summary>
public class EveryScreen : PlayedRoad
{
    static readonly MethodInfo Add = typeof(UIController).GetMethod(nameof(UIController.Add))!;

    /// <summary>Those that show nothing of their own: they need their scene, or the thing that they are about.</summary>
    static readonly HashSet<string> Dependent = [nameof(BoxHomeInventoryUI), nameof(MapTreasureSelectPlaceUI), nameof(ImagesUI),
        nameof(RewardDetailUI)];

    static IEnumerable<Type> Screens => typeof(UIController).Assembly.GetTypes()
        .Where(type => typeof(IScreen).IsAssignableFrom(type) && type is { IsAbstract: false, IsGenericType: false }
            && !Dependent.Contains(type.Name) && Content.Current.Find(type.Name) is not null).OrderBy(type => type.Name);

    static int Things(SceneObject thing) => 1 + thing.children.Sum(Things);

    /// <summary>Sends away what other screens have opened, also those of answers that are still on their way, and counts the rest.</summary>
    int Clear()
    {
        for (var i = 0; i < 3; i++)
        {
            foreach (var screen in UIController.Instance.uiList.ToList()) screen.owner.Destroy();
            game.Step(0.05f);
        }
        return Things(UIController.Instance.owner) - UIController.Instance.uiList.Sum(screen => Things(screen.owner));
    }

    static IScreen Make(Type type) => (IScreen)Add.MakeGenericMethod(type).Invoke(UIController.Instance, [type.Name])!;

    /// <summary>Sent away while it still comes in, it must not lie over everything unseen.</summary>
    bool Lingers(Type type)
    {
        var screen = Make(type);
        screen.Show(0.3f);
        screen.Hide(0.3f);
        game.Step(0.5f);
        for (var up = Canvas.Under(new(187, 333)); up is not null; up = up.parent)
            if (up == ((Behaviour)screen).owner) return true;
        return false;
    }

    [Test]
    public void OpensAndLeavesNothingBehind()
    {
        Log.Errors.Clear();
        TextKey.Offer(new Content(Path.Combine(AppContext.BaseDirectory, "content")));
        using (game = new Headless())
        {
            Game.Open("EmptyScene");
            game.Run(Arrive);
            Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
            var faults = new List<string>();
            foreach (var language in (LocalizationService.LanguageType[])[LocalizationService.LanguageType.zh,
                LocalizationService.LanguageType.en])
            {
                foreach (var type in Screens)
                {
                    LocalizationService.SetLanguage(language);          // some screens choose their own
                    var (things, errors) = (Clear(), Log.Errors.Count);
                    try
                    {
                        var screen = Make(type);
                        screen.Show(0);
                        game.Step(0.2f);
                        Look($"{type.Name}-{language}");
                        screen.Hide(0);
                        if (Lingers(type)) faults.Add($"{type.Name} still catches fingers after it has gone");
                    }
                    catch (Exception e) { faults.Add($"{type.Name}: {(e.InnerException ?? e).Message}"); }
                    faults.AddRange(Log.Errors.Skip(errors).Select(error => $"{type.Name}: {error}"));
                    if (Clear() is var left && left > things) faults.Add($"{type.Name} leaves {left - things} things behind, of {string.Join(", ", UIController.Instance.owner.children.SelectMany(layer => layer.children).Select(thing => thing.name))}");
                }
            }
            Assert.That(faults.Distinct(), Is.Empty, string.Join("\n", faults.Distinct()));
        }
    }
}
