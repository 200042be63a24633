/*
 * Runs SavingProgram in separate processes, ends them abruptly or starves them of disk space, and
 * checks from their output what the next run finds. CheckState links the runs: it compares the
 * number found at the start with the last one reported as done, then records the newest for the
 * next run. The save and the database are tracked separately, and each folder carries its state
 * from run to run.
 */
namespace Foundation.Tests;

public class CrashTests : StorageTest
{
    [Fact]
    public void A_program_killed_at_any_moment_finds_its_last_state_or_the_one_before()
    {
        // One dictionary for each lane. Lanes run in parallel but touch just their own entry and
        // folder, so no lock is needed.
        var lastSaved = Enumerable.Range(0, KilledProgram.Lanes).Select(_ => NothingSaved()).ToArray();
        KilledProgram.KillOften((lane, random) =>
        {
            var lines = KilledProgram.RunAndKill(
                ProgramArguments(PathOf("lane" + lane)), lines: random.Next(1, 8), milliseconds: random.Next(30));
            Assert.DoesNotContain(lines, line => line.StartsWith("LOST"));
            CheckState(lines, "save", "saved", lastSaved[lane]);
            CheckState(lines, "database", "stored", lastSaved[lane]);
        });
    }

    [Fact]
    public void A_full_disk_costs_nothing_that_was_stored()
    {
        if (OperatingSystem.IsWindows()) return; // has no limit to set
        var lastSaved = NothingSaved();

        // No file may grow beyond 40 KB: the write that meets the limit is cut short, as on a full disk.
        using var program = KilledProgram.Start("bash",
            ["-c", "trap '' XFSZ; ulimit -f 40; DOTNET_EnableWriteXorExecute=0 exec \"$@\"", "-", KilledProgram.Dotnet,
                .. ProgramArguments(Folder)]);
        IEnumerable<string> lines = KilledProgram.ReadToEnd(program);
        CheckState(lines, "save", "saved", lastSaved);
        CheckState(lines, "database", "stored", lastSaved);
        // Shows that several steps had been stored before the limit was met; otherwise the checks
        // would pass without proving anything.
        Assert.True(lastSaved["database"] > 1);

        lines = KilledProgram.RunAndKill(ProgramArguments(Folder), lines: 3);
        CheckState(lines, "save", "saved", lastSaved);
        CheckState(lines, "database", "stored", lastSaved);
        Assert.Empty(Directory.GetFiles(Folder, "*.damaged*", SearchOption.AllDirectories));
    }

    static Dictionary<string, int> NothingSaved() => new() { ["save"] = 0, ["database"] = 0 };

    static void CheckState(IEnumerable<string> lines, string store, string done, Dictionary<string, int> lastSaved)
    {
        if (KilledProgram.Numbers(lines, "found in " + store) is not [int found]) return; // killed before it had read its state
        // One more than reported is right too: the kill may fall between the write and its output
        // line. After "saved: 12", 12 or 13 may be found, but not 11 or 14.
        Assert.InRange(found, lastSaved[store], lastSaved[store] + 1);
        lastSaved[store] = KilledProgram.Numbers(lines, done).LastOrDefault(found);
    }

    static string[] ProgramArguments(string folder) =>
        ["exec", typeof(CrashTests).Assembly.Location, SavingProgram.Argument, folder];
}
