/*
 * Checks, on Linux, that memory a finished thread has freed leaves the process's working set once
 * Platform.ReturnFreed is called.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine.Tests;

[Platform("Linux")]
public class MemoryRules
{
    [Test]
    public unsafe void WhatAnotherThreadHasFreedGoesBackToTheSystem()
    {
        // 1000 blocks of 32 KiB are about 31 MiB; roughly half of that must go.
        const int Many = 1000, Block = 32 << 10, Expected = 16 << 20;
        Platform.KeepSmallMemory();
        nint last = 0;                                      // below it lies what is free: without ./play, threads keep the ends of their heaps
        var worker = new Thread(() =>
        {
            var blocks = Enumerable.Range(0, Many).Select(_ => (nint)NativeMemory.Alloc(Block)).ToList();
            last = (nint)NativeMemory.Alloc(Block);
            // Only pages that were written to count in the working set.
            foreach (var block in blocks) new Span<byte>((void*)block, Block).Fill(1);
            foreach (var block in blocks) NativeMemory.Free((void*)block);
        });
        worker.Start();
        worker.Join();
        long Taken() { using var game = Process.GetCurrentProcess(); return game.WorkingSet64; }
        var before = Taken();
        Platform.ReturnFreed();
        // Measures afresh every 50 ms, for at most five seconds.
        Assert.That(() => before - Taken(), Is.GreaterThan(Expected).After(5000, 50));
        NativeMemory.Free((void*)last);
    }
}
