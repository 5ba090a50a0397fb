/*
 * Takes the player into each playable stage listed in stages.json and out again, within one
 * running game. A round checks the stage's picture, enters, waits until the scene is ready, checks
 * the models its story names and the view of the stall, and leaves for EmptyScene. As the rounds
 * share the game and its log, each has to be fully over before the next begins.
 */
using System.Numerics;
using System.Text.Json.Nodes;

namespace Streetlore.Tests;

/// <summary>Each stage of the story opens, and one can leave it again.</summary>
public class EveryStage : PlayedRoad
{
    static JsonArray Written => JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "world",
        "stages.json")))!["stages"]!.AsArray();

    /// <summary>All in which one plays. Those that stand alone have no systems.</summary>
    internal static IEnumerable<string> Stages
        => Written.Where(stage => stage!["standsAlone"] is null).Select(stage => (string)stage!["name"]!);

    static IEnumerable<string> NamedByTheStoryOf(string stage)
    {
        // Works only while the stage is open, since the prop that tells the story is looked up
        // among the loaded ones, and First throws if it is not there. Lines without a model add
        // nothing.
        var teller = Pool.GetAccessComponentList<cProp>().First(prop => prop.propName == "story_" + stage);
        var lines = mStageStory.Parse(teller.propBp.propData.customData.Get<JsonObject?>("story")).lines;
        return lines.SelectMany(line => line.friends.Append(line.model)).OfType<string>();
    }

    [Test]
    public void CanBeEnteredAndLeft()
    {
        // A loop over an empty list would pass without testing anything.
        Assert.That(Stages.Count(), Is.AtLeast(17));
        using (Begin(LocalizationService.LanguageType.en))
            foreach (var stage in Stages)
            {
                game.Run(async () => Assert.That(CustomRawImage.FindOwn((await ApiService.EnterStage("stage-" + stage)).stage.images[0]),
                    Is.Not.Null, "a picture of " + stage));
                game.Run(() => Enter(stage));
                game.Until(AdventureSceneCore.IsReady, stage);
                var missing = NamedByTheStoryOf(stage).Where(model => Content.Current.Find(model) is null);
                Assert.That(missing, Is.Empty, "who tells how it ends, and who is there");
                game.Step(1.4f);
                Look("stage-" + stage);
                game.Step(2);
                ReadTip();
                Look($"stage-{stage}-play");
                Assert.That(WhatHidesTheStall(), Is.Null, "before Granny Ho in " + stage);
                QimSceneTransitHandler.Instance.LoadIntoMapScene();
                // The scene alone is not enough: while the handler is still loading, the next
                // stage would be entered in the middle of this way out.
                game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way out of " + stage);
                Assert.That(Log.Errors, Is.Empty, stage);
            }
    }

    /// <summary>Creatures come and go; what stands in the way would be tapped in Granny Ho's place for good.</summary>
    static string? WhatHidesTheStall()
    {
        // Looks along a ray from the camera to the middle of the stall and gives the path of
        // whatever is hit before it. Null means that the stall is hit first, or that the stage has
        // none.
        var stall = Pool.GetAccessComponentList<cPropPart>().FirstOrDefault(part => part.Prop.propName == "market_stall")?.Present.partCollider;
        if (stall is null) return null;
        var eye = MainCamera.Instance.cam.owner.worldPosition;
        var layers = AdventureAction.Tappable & ~Layers.Of(Layer.Monster);
        Physics.Raycast(new(eye, Vector3.Normalize(stall.bounds.middle - eye)), out var hit, 100, layers);
        return hit.owner == stall.owner ? null : hit.owner.path;
    }
}
