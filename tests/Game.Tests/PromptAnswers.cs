namespace Streetlore.Tests;

/// <summary>
/// A game without a window plays a second in a few milliseconds, and no server answers that fast. Its time waits for the
/// answers, so that a test sees the same on any machine, however busy.
/// </summary>
[SetUpFixture]
public class PromptAnswers
{
    static int _due;

    [OneTimeSetUp]
    public void Begin()
    {
        WebService.patience = TimeSpan.FromSeconds(90);     // a busy machine is no bad line
        WebService.network = new Line(WebService.network);
        Headless.isAnswerDue = () => Volatile.Read(ref _due) > 0;
    }

    sealed class Line(HttpMessageHandler network) : DelegatingHandler(network)
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            var answer = new TaskCompletionSource<HttpResponseMessage>();
            _ = HandOver();
            return answer.Task;

            async Task HandOver()
            {
                Interlocked.Increment(ref _due);
                try { answer.SetResult(await Fetch(request, cancel).ConfigureAwait(false)); }       // now it lies ready for the next frame
                catch (Exception e) { answer.SetException(e); }
                finally { Interlocked.Decrement(ref _due); }
            }
        }

        /// <summary>To its last letter: what is still under way is not there.</summary>
        async Task<HttpResponseMessage> Fetch(HttpRequestMessage request, CancellationToken cancel)
        {
            var response = await base.SendAsync(request, cancel).ConfigureAwait(false);
            await response.Content.LoadIntoBufferAsync(cancel).ConfigureAwait(false);
            return response;
        }
    }
}
