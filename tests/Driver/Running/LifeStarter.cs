using System.Diagnostics;

namespace Driver;

/// <summary>Runs a script's lives one after the other, each in its own process, on the same fresh data folder.</summary>
static class LifeStarter
{
    /// <summary>True if every line passed and no problem was reported.</summary>
    public static bool PlayAll(Script script, string scriptPath, string output, Look look)
    {
        if (look == Look.Resized && !PlayAll(script, scriptPath, output, Look.Measured)) return false;
        Directory.CreateDirectory(output);
        ScreenCensus.Forget(output);
        File.Delete(Path.Combine(output, Session.FailurePicture + ".png"));
        string folder = Directory.CreateTempSubdirectory("driver-").FullName;
        try
        {
            new Progress { Look = look }.Write(folder);
            for (int life = 0; life < script.Lives.Count; life++)
            {
                Play([scriptPath, output, life.ToString(), folder]);
                if (Progress.Read(folder).LivesPlayed <= life) return false;
            }

            return !Progress.Read(folder).HasProblems;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    static void Play(string[] arguments)
    {
        string program = Environment.ProcessPath!;

        // When started through the dotnet command, the program's own path must be the first argument.
        if (Path.GetFileNameWithoutExtension(program) == "dotnet")
            arguments = [typeof(LifeStarter).Assembly.Location, .. arguments];
        var start = new ProcessStartInfo(program, arguments);
        start.Environment["SDL_VIDEODRIVER"] = "offscreen";
        start.Environment["LIBGL_ALWAYS_SOFTWARE"] = "1";

        // A killed runtime would leave its diagnostics sockets in the temporary folder.
        start.Environment["DOTNET_EnableDiagnostics"] = "0";
        using var process = Process.Start(start)!;
        process.WaitForExit();
    }
}
