using System.Diagnostics;
using System.Globalization;

namespace Foundation.Tests;

/// <summary>Runs a program in a process of its own, to end it at any moment.</summary>
static class KilledProgram
{
    public const int Lanes = 8;

    /// <summary>Set TOYS_KILLS to a few hundred for a long run.</summary>
    public static readonly int KillsPerLane =
        int.Parse(Environment.GetEnvironmentVariable("TOYS_KILLS") ?? "24", CultureInfo.InvariantCulture) / Lanes;

    public static readonly string Dotnet =
        Environment.ProcessPath is { } path && Path.GetFileNameWithoutExtension(path) == "dotnet" ? path : "dotnet";

    /// <summary>Several programs at once, each killed and started again a few times.</summary>
    public static void KillOften(Action<int, Random> runAndKill) =>
        Parallel.For(0, Lanes, new ParallelOptions { MaxDegreeOfParallelism = Lanes }, lane =>
        {
            var random = new Random(lane);
            for (int kill = 0; kill < KillsPerLane; kill++) runAndKill(lane, random);
        });

    /// <summary>
    /// Kills the program after some steps of its work rather than after a time, so that machine load doesn't matter. Steps are
    /// counted by the program's own output lines, which begin in lower case, unlike those of the log.
    /// </summary>
    public static List<string> RunAndKill(string[] arguments, int lines, int milliseconds = 0)
    {
        using var program = Start(Dotnet, arguments);
        var read = new List<string>();
        while (read.Count(line => line.Length > 0 && char.IsAsciiLetterLower(line[0])) < lines)
            read.Add(program.StandardOutput.ReadLine() ?? throw new InvalidOperationException("The program ended by itself."));
        Thread.Sleep(milliseconds);
        program.Kill();
        read.AddRange(ReadToEnd(program));
        return read;
    }

    public static Process Start(string program, string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        var process = Process.Start(start)!;
        process.BeginErrorReadLine();
        return process;
    }

    public static string[] ReadToEnd(Process program)
    {
        string text = program.StandardOutput.ReadToEnd();
        // The last line may be cut.
        return text[..(text.LastIndexOf('\n') + 1)].Split('\n', StringSplitOptions.TrimEntries);
    }

    /// <summary>The numbers behind a label, as in "saved: 12".</summary>
    public static int[] Numbers(IEnumerable<string> lines, string label) =>
        [.. lines.Where(line => line.StartsWith(label + ": "))
            .Select(line => int.Parse(line.AsSpan(label.Length + 2), CultureInfo.InvariantCulture))];
}
