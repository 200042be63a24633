using System.Diagnostics;
using System.Globalization;

namespace Foundation.Tests;

public class CrashTests : StorageTest
{
    const int Lanes = 8;

    /// <summary>Set TOYS_KILLS to a few hundred for the long form.</summary>
    static readonly int s_kills = int.Parse(Environment.GetEnvironmentVariable("TOYS_KILLS") ?? "24", CultureInfo.InvariantCulture);

    static readonly string s_dotnet =
        Environment.ProcessPath is { } path && Path.GetFileNameWithoutExtension(path) == "dotnet" ? path : "dotnet";

    [Fact]
    public void A_program_killed_at_any_moment_finds_its_last_state_or_the_one_before()
    {
        Parallel.For(0, Lanes, new ParallelOptions { MaxDegreeOfParallelism = Lanes }, lane =>
        {
            var random = new Random(lane);
            var lastSaved = new Dictionary<string, int> { ["save"] = 0, ["database"] = 0 };
            for (int kill = 0; kill < s_kills / Lanes; kill++)
            {
                var lines = RunAndKill(PathOf("lane" + lane), lines: random.Next(1, 8), milliseconds: random.Next(30));
                Assert.DoesNotContain(lines, line => line.StartsWith("LOST"));
                CheckState(lines, "save", "saved", lastSaved);
                CheckState(lines, "database", "stored", lastSaved);
            }
        });
    }

    [Fact]
    public void A_full_disk_costs_nothing_that_was_stored()
    {
        if (OperatingSystem.IsWindows()) return; // has no limit to set
        var lastSaved = new Dictionary<string, int> { ["save"] = 0, ["database"] = 0 };

        // No file may grow beyond 40 KB: the write that meets the limit is cut short, as on a full disk.
        using var program = Start(
            "bash", ["-c", "trap '' XFSZ; ulimit -f 40; DOTNET_EnableWriteXorExecute=0 exec \"$@\"", "-", s_dotnet, .. ProgramArguments(Folder)]);
        IEnumerable<string> lines = ReadToEnd(program);
        CheckState(lines, "save", "saved", lastSaved);
        CheckState(lines, "database", "stored", lastSaved);
        Assert.True(lastSaved["database"] > 1);

        lines = RunAndKill(Folder, lines: 3);
        CheckState(lines, "save", "saved", lastSaved);
        CheckState(lines, "database", "stored", lastSaved);
        Assert.Empty(Directory.GetFiles(Folder, "*.damaged*", SearchOption.AllDirectories));
    }

    static void CheckState(IEnumerable<string> lines, string store, string done, Dictionary<string, int> lastSaved)
    {
        if (Numbers(lines, $"found in {store}: ") is not [int found]) return; // killed before it had read its state
        Assert.InRange(found, lastSaved[store], lastSaved[store] + 1);
        lastSaved[store] = Numbers(lines, done + ": ").LastOrDefault(found);
    }

    static int[] Numbers(IEnumerable<string> lines, string start) =>
        [.. lines.Where(line => line.StartsWith(start)).Select(line => int.Parse(line.AsSpan(start.Length), CultureInfo.InvariantCulture))];

    /// <summary>Some steps into its work, counted in lines so that a busy machine changes nothing.</summary>
    static List<string> RunAndKill(string folder, int lines, int milliseconds = 0)
    {
        using var program = Start(s_dotnet, [.. ProgramArguments(folder)]);
        var read = new List<string>();
        while (read.Count < lines)
            read.Add(program.StandardOutput.ReadLine() ?? throw new InvalidOperationException("The program ended by itself."));
        Thread.Sleep(milliseconds);
        program.Kill();
        read.AddRange(ReadToEnd(program));
        return read;
    }

    static IEnumerable<string> ProgramArguments(string folder) =>
        ["exec", typeof(CrashTests).Assembly.Location, SavingProgram.Argument, folder];

    static Process Start(string program, string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        var process = Process.Start(start)!;
        process.BeginErrorReadLine();
        return process;
    }

    static string[] ReadToEnd(Process program)
    {
        string text = program.StandardOutput.ReadToEnd();
        // The last line may be cut.
        return text[..(text.LastIndexOf('\n') + 1)].Split('\n', StringSplitOptions.TrimEntries);
    }
}
