using System.Diagnostics;
using System.Globalization;
using System.Text.Json;
using Core.Gameplay;
using Desktop;
using Desktop.Start;
using Driver;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Bench;

/// <summary>The window's real loop on a level of 150 toys, looked at and then played. Each run is a process.</summary>
static class WindowBench
{
    /// <summary>The argument that starts a single run; the game's options may follow, such as another size.</summary>
    public const string RunArgument = "window-run";

    const double WarmUpSeconds = 3, QuietSeconds = 4, PlaySeconds = 4;

    public static void Run()
    {
        double[] chosen = Measure(), full = Measure("--quality", DrawQuality.Full.Name);
        Console.WriteLine($"pictures a second: {chosen[0]:0.0}");
        Console.WriteLine($"pictures a second at full quality: {full[0]:0.0}");
        Console.WriteLine($"game seconds a second: {chosen[1]:0.00}");
        Console.WriteLine($"processor ms a picture, all cores: {chosen[2]:0}, at full quality: {full[2]:0}");
    }

    /// <summary>Prints frames per second, game seconds per second, and CPU milliseconds per frame.</summary>
    public static void Play(string[] options)
    {
        Rng.Shared = new Rng(1);
        string folder = AddLevel();
        using var game = new GameProgram(StartOptions.Parse(
            ["--level", "crowd/1", "--size", "540x960", "--mute", "--data", Path.Combine(folder, "player"), .. options]));
        int pictures = 0;
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder, () => pictures++);
        Routines.Start(Watch());
        game.Run();

        System.Collections.IEnumerator Watch()
        {
            while (LevelPlayer.IsOver || LevelController.Instance!.State != AttemptState.Playing) yield return null;
            for (double end = Time.SinceStart + WarmUpSeconds; Time.SinceStart < end;) yield return null;
            var (start, gameStart, workStart) = (Time.SinceStart, Time.Now, Environment.CpuUsage.TotalTime);
            var player = new LevelPlayer();
            for (pictures = 0; Time.SinceStart < start + QuietSeconds + PlaySeconds;)
            {
                if (Time.SinceStart > start + QuietSeconds) player.Play();
                yield return null;
            }

            double seconds = Time.SinceStart - start, work = (Environment.CpuUsage.TotalTime - workStart).TotalMilliseconds;
            Console.WriteLine($"{pictures / seconds:0.00} {(Time.Now - gameStart) / seconds:0.000} {work / pictures:0.0}");
            App.Quit();
        }
    }

    /// <summary>Adds a wall of all sorts, ten wide, five high and three deep, as the level "crowd/1".</summary>
    /// <returns>The folder that holds it, which is removed when the program ends.</returns>
    internal static string AddLevel()
    {
        string folder = Directory.CreateTempSubdirectory("bench-").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        string[] kinds = ["Can", "BlockSun", "Box", "CanBlue", "BlockMint", "JamJarRed", "BlockCoral", "Stone", "CanGreen", "Ice"];
        var toys =
            from z in Enumerable.Range(0, 3)
            from y in Enumerable.Range(0, 5)
            from x in Enumerable.Range(0, 10)
            let kind = kinds[(x + 3 * y + z) % kinds.Length]
            select (object)new { Id = kind + "_1", Position = new { x = x - 4.5, y = y + 3.5, z = z - 1 } };
        var table = new { Id = "Table_Rect", Position = new { y = 3 }, Custom = new { w = 11, d = 4 } };
        var level = new { Version = 1, MoveCount = 30, BackgroundIndex = -1, Entities = toys.Prepend(table) };
        string levels = Directory.CreateDirectory(Path.Combine(folder, "levels", "crowd")).FullName;
        File.WriteAllText(Path.Combine(levels, "00001.json"), JsonSerializer.Serialize(level));
        ContentFiles.AddFolder(folder);
        return folder;
    }

    static double[] Measure(params string[] options)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(WindowBench).Assembly.Location, RunArgument, .. options])
        {
            RedirectStandardOutput = true,
            Environment = { ["SDL_VIDEODRIVER"] = "offscreen" },
        };
        using var process = Process.Start(start)!;
        string[] figures = process.StandardOutput.ReadToEnd().Split(' ');
        return [.. figures.Select(figure => double.Parse(figure, CultureInfo.InvariantCulture))];
    }
}
