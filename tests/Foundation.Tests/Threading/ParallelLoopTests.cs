namespace Foundation.Tests.Threading;

public sealed class ParallelLoopTests
{
    [Fact]
    public void Every_item_gets_its_turn_once_in_each_run()
    {
        var loop = new Counting();
        for (int run = 1; run <= 2000; run++)
        {
            int count = run % 7 * 1000 + 1;
            Array.Clear(loop.Counts);
            loop.Start(count);
            if (run % 3 == 0) Thread.SpinWait(500);
            loop.Complete();
            Assert.Equal(-1, loop.Counts.AsSpan(0, count).IndexOfAnyExcept(1));
            Assert.Equal(-1, loop.Counts.AsSpan(count).IndexOfAnyExcept(0));
        }
    }

    sealed class Counting() : ParallelLoop(batchSize: 16)
    {
        public int[] Counts { get; } = new int[10_000];

        public void Start(int count) => Schedule(count);

        protected override void Run(Range items)
        {
            foreach (ref int count in Counts.AsSpan(items)) Interlocked.Increment(ref count);
        }
    }
}
