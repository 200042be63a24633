using System.Collections.Concurrent;
using System.Diagnostics;

namespace Runner;

/// <summary>One call of the dotnet command that passes or fails: a check of the format, a test project, or a script.</summary>
/// <param name="Project">The one under tests/ that it runs; null if it needs nothing built.</param>
sealed record Job(string Name, string[] Arguments, string? Project = null, bool CountsTests = false)
{
    /// <summary>A job that takes longer is considered hung.</summary>
    static readonly TimeSpan s_limit = TimeSpan.FromMinutes(30);

    public async Task<Outcome> RunAsync()
    {
        var start = new ProcessStartInfo("dotnet", Arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["DOTNET_CLI_UI_LANGUAGE"] = "en";

        // Mesa then draws on the thread that asks for it. Threads of its own would take all cores in each of the jobs, and on a busy
        // machine one of them may unlock a fence that has just been freed, which corrupts the heap.
        start.Environment["LP_NUM_THREADS"] = "0";

        // The jobs are short-lived processes, in which tiered PGO costs more than it gains.
        start.Environment["DOTNET_TieredPGO"] = "0";
        long began = Stopwatch.GetTimestamp();
        var lines = new ConcurrentQueue<string>();
        using var process = Process.Start(start)!;
        var reading = Task.WhenAll(Read(process.StandardOutput), Read(process.StandardError));
        try
        {
            await Task.WhenAll(process.WaitForExitAsync(), reading).WaitAsync(s_limit);
        }
        catch (TimeoutException)
        {
            process.Kill(entireProcessTree: true);
            await process.WaitForExitAsync();
            lines.Enqueue($"Ended after {s_limit.TotalMinutes} minutes.");
        }

        return Outcome.Of(this, process.ExitCode == 0, Stopwatch.GetElapsedTime(began).TotalSeconds, lines);

        async Task Read(StreamReader stream)
        {
            while (await stream.ReadLineAsync() is { } line)
            {
                lines.Enqueue(line);
                // The rest of a test project may take minutes.
                if (CountsTests && line.StartsWith("  Failed ", StringComparison.Ordinal)) Console.WriteLine($"{Name}:{line}");
            }
        }
    }
}
