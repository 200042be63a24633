using System.Diagnostics;
using Engine.Loop;

namespace Bench;

/// <summary>How long a player waits for the first picture. Measures what ./play has made, if it was run before.</summary>
static class StartBench
{
    const int Runs = 7;

    public static void Run()
    {
        string played = Path.Combine(App.ContentFolder, "..", "artifacts", "publish", "Desktop", "release", "Desktop.dll");
        string program = File.Exists(played) ? played : Path.Combine(AppContext.BaseDirectory, "Desktop.dll");
        string data = Directory.CreateTempSubdirectory("bench-").FullName;
        var times = new List<double>();
        for (int i = 0; i < Runs; i++)
        {
            var start = new ProcessStartInfo("dotnet", [program, "--frames", "1", "--mute", "--data", data]) { RedirectStandardOutput = true };
            start.Environment["SDL_VIDEODRIVER"] = "offscreen";
            long before = Stopwatch.GetTimestamp();
            using var process = Process.Start(start)!;
            process.WaitForExit();
            times.Add(Stopwatch.GetElapsedTime(before).TotalMilliseconds);
        }

        Directory.Delete(data, recursive: true);
        times.Sort();
        Console.WriteLine($"first picture, ms (median of {Runs}, ending the program included): {times[Runs / 2]:0}");
    }
}
