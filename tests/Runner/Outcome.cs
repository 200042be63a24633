using System.Text.RegularExpressions;

namespace Runner;

/// <summary>How a job ended.</summary>
sealed partial record Outcome(string Name, int Passed, int Failed, double Seconds, string Report)
{
    const int ReportLines = 200;

    /// <summary>A test project counts as its number of tests; any other job counts as one.</summary>
    public static Outcome Of(Job job, bool hasSucceeded, double seconds, IReadOnlyCollection<string> lines)
    {
        var (passed, failed) = hasSucceeded && !job.CountsTests ? (1, 0) : (0, 1);
        if (job.CountsTests && lines.Select(line => Summary().Match(line)).LastOrDefault(match => match.Success) is { } summary)
        {
            // A crashed run may report no failed test, so count at least one.
            passed = int.Parse(summary.Groups["passed"].Value);
            failed = Math.Max(int.Parse(summary.Groups["failed"].Value), hasSucceeded ? 0 : 1);
        }

        return new Outcome(job.Name, passed, failed, seconds, string.Join('\n', lines.TakeLast(ReportLines)));
    }

    [GeneratedRegex(@"Failed: +(?<failed>\d+), Passed: +(?<passed>\d+)")]
    private static partial Regex Summary();
}
