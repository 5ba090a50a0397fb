using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Streetlore.Tests;

/// <summary>
/// Whatever is asked of the server, and however the line fails, the player gets something to press that leads on. The calls are
/// those that <see cref="ViewModel"/> has: a new one is tried by itself.
/// </summary>
public class WayOnRules : WithServer
{
    sealed class Home : IOpenHome
    {
        public mBoxHomeProfileData? ownRoom => new() { citizenData = [], furnitureData = [] };
        public void Confirm(string title, string content, string confirmText, Action? confirmed) { }
    }

    [SetUp] public void OpenHomeDoor() => OpenHome.current = new Home();
    [TearDown] public void CloseHomeDoor() => OpenHome.current = null;

    /// <summary>Nobody waits for these: what they bring comes later, or not at all.</summary>
    static readonly string[] InTheBackground = ["GetMapEvents", "TakeLatePacks"];

    /// <summary>Fails each question once, and then lets it through.</summary>
    sealed class BadLine : DelegatingHandler
    {
        readonly HttpMessageHandler _before = WebService.network;
        readonly ConcurrentDictionary<string, bool> _failed = [];
        readonly Failure _how;

        public BadLine(Failure how)
        {
            (InnerHandler, _how) = (_before, how);
            WebService.network = this;
        }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
            => _failed.TryAdd($"{request.Method} {request.RequestUri!.AbsolutePath}", true)
                ? MadeUpServer.Fail(_how, cancel) : base.SendAsync(request, cancel);

        protected override void Dispose(bool disposing) => WebService.network = _before;
    }

    static IEnumerable<MethodInfo> Calls
        => typeof(ViewModel).GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
        .Where(method => method.GetParameters().Any(parameter => IsAnswer(parameter.ParameterType)))
        .Where(method => !method.IsSpecialName && !InTheBackground.Contains(method.Name))
        .OrderBy(method => method.Name == nameof(ViewModel.DeleteAccount));

    static bool IsAnswer(Type type) => typeof(Delegate).IsAssignableFrom(type);

    static object? Argument(ParameterInfo parameter, Action answered) => parameter.ParameterType switch
    {
        var type when IsAnswer(type) => Expression.Lambda(type, Expression.Invoke(Expression.Constant(answered)),
            type.GetGenericArguments().Select(argument => Expression.Parameter(argument))).Compile(),
        _ when parameter.HasDefaultValue => parameter.DefaultValue,
        var type when type == typeof(string) => parameter.Name switch
        {
            "stageID" => "stage-first_lantern",
            "sceneID" => "scene-first_lantern",
            _ => "x",
        },
        var type when type == typeof(PlayerActionReport) => new PlayerActionReport { actions = [], sCk = new() },
        var type when type == typeof(List<string>) => new List<string> { "x" },
        var type when type == typeof(Picture) => Picture.Of(SkiaSharp.SKImage.FromBitmap(new(1, 1))),
        var type => Activator.CreateInstance(type),
    };

    /// <summary>Each call meets another failure; all of them go the same road, which <see cref="ErrorRules"/> tries with every one.</summary>
    [Test]
    public void EveryFailureLeadsOn()
    {
        Wait(next => Model.StartQrStage("stage-first_lantern", "scene-first_lantern", _ => next()));
        var ways = Enum.GetValues<Failure>();
        var stranded = new List<string>();
        foreach (var (i, call) in Calls.Index())
        {
            var how = ways[i % ways.Length];
            using var line = new BadLine(how);
            try { Play(call); }
            catch (TimeoutException e) { stranded.Add($"{call.Name} after {how}: {e.Message}"); }
        }
        Assert.That(stranded, Is.Empty);
    }

    void Play(MethodInfo call)
    {
        Model.adventure ??= new() { scene = new(), key = "k" };
        MainSceneCore.hereData ??= new() { key = "k" };
        var isOver = false;
        Cover.Over(next => call.Invoke(Model, [.. call.GetParameters().Select(parameter => Argument(parameter, next))]),
            () => isOver = true);
        while (!isOver)
        {
            game.Until(() => isOver || Asked is not null, "something to press");
            if (Asked is { } popup && !PressOn(popup)) isOver = true;
        }
        while (Popups.Any())                                // what was asked beside it may have failed, too
        {
            game.Until(() => !Popups.Any() || Asked is not null, "a free screen");
            if (Asked is { } popup) PressOn(popup);
        }
        game.Until(() => LoadingUI.Here is not { isActive: true }, "the end of the cover");
    }

    /// <summary>False when the server has refused it, and the player has read why.</summary>
    bool PressOn(PopupUI popup)
    {
        var isRetry = popup.buttons[0] is { owner.active: true } button && button.text.text == "retry".Tr();
        game.Tap(Way(popup));
        game.Step(0.35f);
        return isRetry;
    }

    /// <summary>All that are open: a refusal may lie over the news that the line is down.</summary>
    IEnumerable<PopupUI> Popups => game.All(nameof(PopupUI)).Select(thing => thing.Get<PopupUI>()!).Where(popup => popup.isActive);

    PopupUI? Asked => Popups.FirstOrDefault(popup => popup is { isHiding: false, content.alpha: 1 } && game.IsReachable(Way(popup)));

    static SceneObject Way(PopupUI popup) => popup.buttons[0] is { owner.active: true } retry ? retry.owner : popup.closeButton!;
}
