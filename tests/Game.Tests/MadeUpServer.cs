using System.Net;
using System.Text;

namespace Streetlore.Tests;

/// <summary>All the ways in which a line can give no answer.</summary>
public enum Failure { Unreachable, Error, WebPage, Empty, Cut, Silence }

/// <summary>Answers in place of the network, and writes down what it was asked. Without a word for a path it says yes to everything.</summary>
sealed class MadeUpServer : HttpMessageHandler
{
    readonly HttpMessageHandler _before = WebService.network;
    readonly Dictionary<string, Queue<Func<CancellationToken, Task<HttpResponseMessage>>>> _answers = [];

    public MadeUpServer() => WebService.network = this;

    /// <summary>Each as "POST /path?query body".</summary>
    public List<string> asked { get; } = [];
    public Dictionary<string, string> headers { get; private set; } = [];
    int _open;                                              // counted on any thread
    /// <summary>All questions have their answer.</summary>
    public bool isIdle => Volatile.Read(ref _open) == 0;

    readonly TaskCompletionSource _rest = new();
    /// <summary>Whoever asks later waits until <see cref="AnswerTheRest"/>.</summary>
    public int answersAtOnce = int.MaxValue;
    public void AnswerTheRest() => _rest.SetResult();

    /// <summary>What comes under "result"; the last answer for a path stays.</summary>
    public void Answer(string path, string result) => AnswerWhole(path, $$"""{ "success": true, "result": {{result}} }""");
    public void Refuse(string path, string name) => AnswerWhole(path, $$"""{ "success": false, "message_name": "{{name}}" }""");
    public void AnswerWhole(string path, string text, HttpStatusCode status = HttpStatusCode.OK)
        => Add(path, _ => Task.FromResult(Say(text, status)));
    public void Fail(string path, Failure how = Failure.Unreachable) => Add(path, cancel => Fail(how, cancel));

    /// <summary>Whatever only reads fails in this way.</summary>
    public Failure? readingFails;

    static HttpResponseMessage Say(string text, HttpStatusCode status = HttpStatusCode.OK)
        => new(status) { Content = new StringContent(text, Encoding.UTF8, "application/json") };

    internal static async Task<HttpResponseMessage> Fail(Failure how, CancellationToken cancel)
    {
        switch (how)
        {
            case Failure.Error: return Say("{}", HttpStatusCode.InternalServerError);
            case Failure.WebPage:
                var page = Say("<html>Welcome to our hotel!</html>");
                page.Content.Headers.ContentType!.CharSet = "big5";
                return page;
            case Failure.Empty: return Say("");
            case Failure.Cut: return Say("{ \"success\": true, \"resu");
            case Failure.Silence:                           // ends as a client ends it, which would lose true answers on a busy machine
                await Task.Delay(100, cancel);
                throw new TaskCanceledException("Nobody answered in time.", new TimeoutException());
        }
        throw new HttpRequestException("nobody there");
    }

    void Add(string path, Func<CancellationToken, Task<HttpResponseMessage>> answer)
    {
        if (!_answers.TryGetValue(path, out var queue)) _answers[path] = queue = new();
        queue.Enqueue(answer);
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        var body = request.Content is null ? "" : " " + await request.Content.ReadAsStringAsync(cancel);
        Interlocked.Increment(ref _open);
        asked.Add($"{request.Method} {request.RequestUri!.PathAndQuery}{body}");
        headers = request.Headers.ToDictionary(header => header.Key, header => string.Join(",", header.Value));
        var isHeld = asked.Count > answersAtOnce;
        await Task.Yield();                                 // nobody answers before the question has been put
        if (isHeld) await _rest.Task;
        Interlocked.Decrement(ref _open);
        if (readingFails is { } failure && request.Method == HttpMethod.Get) return await Fail(failure, cancel);
        var path = request.RequestUri.AbsolutePath;
        if (!_answers.TryGetValue(path, out var queue)) return new() { Content = new StringContent("""{ "success": true, "result": {} }""") };
        return await (queue.Count > 1 ? queue.Dequeue() : queue.Peek())(cancel);
    }

    protected override void Dispose(bool disposing)
    {
        WebService.network = _before;
    }
}

/// <summary>A game without screens whose server is made up.</summary>
public abstract class ServerTest : GameTest
{
    private protected MadeUpServer server = null!;

    [SetUp]
    public void Connect()
    {
        server = new();
        Log.isQuiet = true;
        new SceneObject("Services").Add<ViewModel>();
        ApiService.SetAccessToken(null, null);
        AppConfig.Setup([]);
    }

    [TearDown]
    public void HangUp()
    {
        ApiService.SetAccessToken(null, null);
        server.Dispose();
    }
}
