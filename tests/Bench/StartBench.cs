using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Engine.Loop;

namespace Bench;

/// <summary>Time to the first frame. Measures the build that ./play made, if there is one.</summary>
static class StartBench
{
    const int Runs = 7;

    public static void Run()
    {
        string played = Path.Combine(App.ContentFolder, "..", "artifacts", "publish", "Desktop", "release", "Desktop.dll");
        string program = File.Exists(played) ? played : Path.Combine(AppContext.BaseDirectory, "Desktop.dll");
        Measure("first picture", "first picture", program, "--frames", "1");
        Measure("level 1 playable", "playable", program, "--frames", "130");
        Measure("first picture of a level", "first picture", program, "--frames", "1", "--level", "1");
    }

    static void Measure(string name, string moment, string program, params string[] options)
    {
        string data = Directory.CreateTempSubdirectory("bench-").FullName;
        var times = new List<double>();
        for (int i = 0; i < Runs; i++)
        {
            var start =
                new ProcessStartInfo("dotnet", [program, "--mute", "--data", data, .. options]) { RedirectStandardOutput = true };
            start.Environment["SDL_VIDEODRIVER"] = "offscreen";
            using var process = Process.Start(start)!;
            string said = process.StandardOutput.ReadToEnd();
            times.Add(double.Parse(Regex.Match(said, moment + @": (\d+) ms").Groups[1].Value, CultureInfo.InvariantCulture));
        }

        Directory.Delete(data, recursive: true);
        times.Sort();
        Console.WriteLine($"{name}, ms (median of {Runs}): {times[Runs / 2]:0}");
    }
}
