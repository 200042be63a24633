using System.Diagnostics;

namespace Driver.Tests;

/// <summary>The result of a script played by the real driver, with the faulty test scene added to its content.</summary>
sealed record DriverRun(bool HasPassed, string Problems)
{
    /// <param name="script">Its lines, separated by "; " or line ends.</param>
    /// <param name="inspect">Is given the folder of the pictures and recordings before that is removed.</param>
    /// <param name="look">A variant in which the driver plays scripts.</param>
    public static DriverRun Of(string script, Action<string>? inspect = null, string look = "AsWritten")
    {
        var folder = Directory.CreateTempSubdirectory("driver-test-");
        try
        {
            string path = Path.Combine(folder.FullName, "script.txt"), home = AppContext.BaseDirectory;
            File.WriteAllLines(path, [$"content {Path.Combine(home, "Faulty")}", "size 270x480", .. script.Split("; ")]);
            var start = new ProcessStartInfo("dotnet", [Path.Combine(home, "Driver.dll"), path, folder.FullName, look])
            {
                RedirectStandardError = true,
            };
            using var driver = Process.Start(start)!;
            string problems = driver.StandardError.ReadToEnd();
            driver.WaitForExit();
            inspect?.Invoke(folder.FullName);
            return new DriverRun(driver.ExitCode == 0, problems);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }
}
