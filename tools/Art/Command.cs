/*
 * Starts a program in the given folder, or else in Folders.Work, and blocks until it ends; any
 * exit code but zero becomes an exception.
 */
using System.Diagnostics;

namespace Art;

/// <summary>Runs another program and stops the tool if that fails.</summary>
static class Command
{
    public static void Run(string program, string[] arguments, string? folder = null)
    {
        // Arguments are passed one by one, so one with spaces stays whole.
        var start = new ProcessStartInfo(program, arguments) { WorkingDirectory = folder ?? Folders.Work };
        using var process = Process.Start(start) ?? throw new InvalidOperationException($"{program} did not start.");
        process.WaitForExit();
        if (process.ExitCode == 0) return;
        throw new InvalidOperationException($"{program} {string.Join(' ', arguments)} ended with {process.ExitCode}.");
    }
}
