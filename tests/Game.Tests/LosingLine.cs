namespace Streetlore.Tests;

/// <summary>
/// A line that loses the first answer to every press, after the server has done its work. The answer to the same press
/// sent again must be the same, and must leave the books as they are.
/// </summary>
sealed class LosingLine : DelegatingHandler
{
    readonly HttpMessageHandler _before = WebService.network;
    readonly Func<string> _books;
    readonly Dictionary<string, (string Answer, string Books)> _first = [];

    public LosingLine(Func<string> books)
    {
        (InnerHandler, _books) = (_before, books);
        WebService.network = this;
    }

    /// <summary>Each as "POST /path".</summary>
    public readonly List<string> lost = [], doneTwice = [];

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
    {
        var response = await base.SendAsync(request, cancel);
        if (!request.Headers.TryGetValues("Idempotency-Key", out var marks)) return response;
        var call = $"{request.Method} {request.RequestUri!.AbsolutePath}";
        var (mark, now) = (marks.Single(), (await response.Content.ReadAsStringAsync(cancel), _books()));
        if (_first.TryAdd(mark, now))
        {
            lost.Add(call);
            throw new HttpRequestException($"The answer to {call} got lost.");
        }
        if (_first[mark] != now) doneTwice.Add(call);
        return response;
    }

    protected override void Dispose(bool disposing) => WebService.network = _before;
}
