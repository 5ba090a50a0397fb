/*
 * Runs queued work on half as many background threads of low priority as there are processors, but
 * at least one; Run puts a task into a blocking queue, from which each thread takes the next when
 * it is free.
 */
using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Threads for long work that no frame waits for. They get what the picture leaves over.</summary>
sealed class Workshop : TaskScheduler
{
    const int OneThread = 0, Later = 15;

    static readonly TaskFactory _shared = new(new Workshop(Math.Max(1, Environment.ProcessorCount / 2)));

    public static Task<T> Run<T>(Func<T> work) => _shared.StartNew(work);
    /// <summary>
    /// Unwrap lets the caller's task end with the inner one, not at its first await.
    /// </summary>
    public static Task<T> Run<T>(Func<Task<T>> work) => _shared.StartNew(work).Unwrap();

    readonly BlockingCollection<Task> _waiting = [];

    Workshop(int threads)
    {
        for (var i = 0; i < threads; i++) new Thread(Work) { IsBackground = true, Name = "Workshop", Priority = ThreadPriority.BelowNormal }.Start();
    }

    void Work()
    {
        if (OperatingSystem.IsLinux()) _ = setpriority(OneThread, 0, Later);        // where a thread's own priority says nothing
        foreach (var task in _waiting.GetConsumingEnumerable()) TryExecuteTask(task);
    }

    protected override void QueueTask(Task task) => _waiting.Add(task);
    /// <summary>
    /// Work is not run on a thread that waits for it, so it goes through the queue.
    /// </summary>
    protected override bool TryExecuteTaskInline(Task task, bool wasQueued) => false;
    protected override IEnumerable<Task> GetScheduledTasks() => _waiting;

    [DllImport("libc")] static extern int setpriority(int which, int who, int priority);
}
