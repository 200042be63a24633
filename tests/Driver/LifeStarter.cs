using System.Diagnostics;

namespace Driver;

/// <summary>Plays the lives of a script one after the other on the same fresh data folder.</summary>
static class LifeStarter
{
    /// <summary>Between two lives, as if the player came back a little later.</summary>
    static readonly TimeSpan s_pause = TimeSpan.FromSeconds(5);

    public static int PlayAll(Script script, string scriptPath, string output)
    {
        Directory.CreateDirectory(output);
        string data = Directory.CreateTempSubdirectory("driver-").FullName;
        string clock = Path.Combine(data, ScriptPlayer.ClockFile);
        try
        {
            for (int life = 0; life < script.Lives.Count; life++)
            {
                var elapsed = File.Exists(clock) ? TimeSpan.Parse(File.ReadAllText(clock)) + s_pause : TimeSpan.Zero;
                int result = Play(scriptPath, output, life, data, elapsed);
                if (result != 0) return result;
            }

            return 0;
        }
        finally
        {
            Directory.Delete(data, recursive: true);
        }
    }

    static int Play(string scriptPath, string output, int life, string data, TimeSpan elapsed)
    {
        string program = Environment.ProcessPath!;
        var start = new ProcessStartInfo(program);

        // Started through the dotnet command, the program itself is its first argument.
        if (Path.GetFileNameWithoutExtension(program) == "dotnet") start.ArgumentList.Add(typeof(LifeStarter).Assembly.Location);
        foreach (string argument in (string[])[scriptPath, output, life.ToString(), data, elapsed.ToString()]) start.ArgumentList.Add(argument);
        start.Environment["SDL_VIDEODRIVER"] = "offscreen";
        start.Environment["LIBGL_ALWAYS_SOFTWARE"] = "1";
        using var process = Process.Start(start)!;
        process.WaitForExit();
        return process.ExitCode;
    }
}
