using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Levels;

/// <summary>Writes the documents and distributes the levels to worker processes, since a process can run only one game.</summary>
static class Foreman
{
    public static async Task<int> RunAsync(Job job)
    {
        var levels = Job.ReadSketches();
        DocumentFolder.Write(levels);
        LetterTable.Write();
        var wanted = levels.FindAll(level => level.Number >= job.From && level.Number <= job.To);
        var orders = new ConcurrentQueue<Order>(wanted.Select(level => Order.For(level, levels)));
        var reports = new ConcurrentBag<Report>();
        await Task.WhenAll(
            Enumerable.Range(0, Math.Min(job.Processes, orders.Count)).Select(_ => EmployAsync(job, orders, reports)));

        if (job.Command == Job.Sheet) ContactSheet.Compose(wanted);
        if (job.Command == Job.Balance) WriteBalls(wanted, reports);
        if (job.Command is Job.Try or Job.Balance) PrintAverages(wanted, reports);
        if (job.Command == Job.Boosters) PrintBoosters(reports);
        return reports.Any(static report => report.IsFault) ? 1 : 0;
    }

    static async Task EmployAsync(Job job, ConcurrentQueue<Order> orders, ConcurrentBag<Report> reports)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(Foreman).Assembly.Location, job.Command, "--worker"])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            Environment = { ["SDL_VIDEODRIVER"] = "offscreen", ["LIBGL_ALWAYS_SOFTWARE"] = "1" },
        };
        using var worker = Process.Start(start)!;
        while (orders.TryDequeue(out var order))
        {
            await worker.StandardInput.WriteLineAsync(JsonSerializer.Serialize(order));
            string answer = await worker.StandardOutput.ReadLineAsync()
                ?? throw new SketchException($"Level {order.Number} ended the game.");
            var report = JsonSerializer.Deserialize<Report>(answer)!;
            reports.Add(report);
            if (report.Text.Length > 0) Console.WriteLine(report.Text);
        }

        worker.StandardInput.Close();
        await worker.WaitForExitAsync();
    }

    /// <summary>Writes the ball counts into the sketches, read afresh, since they may have been edited meanwhile.</summary>
    static void WriteBalls(List<LevelSketch> played, IEnumerable<Report> reports)
    {
        var balls = reports.ToDictionary(report => played.Find(level => level.Number == report.Number)!.Name,
            static report => report.Balls);
        foreach (var file in Job.ReadSketches().Where(level => balls.ContainsKey(level.Name)).GroupBy(static level => level.File))
        {
            string[] lines = File.ReadAllLines(file.Key);
            foreach (var level in file)
            {
                string line = Regex.Replace(lines[level.Line], @" balls \d+", "");
                lines[level.Line] = $"{line}{(line.Contains(':') ? "" : ":")} balls {balls[level.Name]}";
            }

            File.WriteAllText(file.Key, string.Join('\n', lines) + '\n');
        }

        DocumentFolder.Write(Job.ReadSketches());
    }

    static void PrintBoosters(IEnumerable<Report> reports)
    {
        var boosters = reports.SelectMany(static report => report.Boosters!).GroupBy(static outcome => outcome.Booster);
        Console.WriteLine($"all {string.Join("  ", boosters.Select(BoosterTrial.Outcome.Mean))}");
    }

    static void PrintAverages(List<LevelSketch> levels, IEnumerable<Report> reports)
    {
        var byNumber = reports.ToDictionary(static report => report.Number);
        var kinds = levels.GroupBy(static level => level.Number <= Order.FirstLevels ? "First" : $"{level.Data.Difficulty}");
        foreach (var group in kinds)
        {
            Console.WriteLine($"{group.Key}: {group.Count()} levels, won {group.Average(level => byNumber[level.Number].Won):0} %, "
                + $"random {group.Average(level => byNumber[level.Number].Random):0} %");
        }
    }
}
