using System.Collections.Concurrent;
using Engine.Logging;
using Engine.Objects;
using Foundation;

namespace Driver;

/// <summary>
/// Logged errors and faults on the screen. Each is printed once and fails the script, which is played to its end all the same,
/// so that one run shows them all.
/// </summary>
sealed class ProblemList(Progress progress) : ILogTarget
{
    readonly ConcurrentQueue<string> m_new = [];
    readonly HashSet<string> m_printed = [];

    /// <summary>Thread-safe.</summary>
    public void Add(string problem) => m_new.Enqueue(problem);

    /// <summary>Prints the problems added since the last call, and attributes them to the given line of the script.</summary>
    /// <returns>Whether there were any that hadn't been printed yet.</returns>
    public bool Report(ScriptLine line)
    {
        int before = m_printed.Count;
        while (m_new.TryDequeue(out string? problem))
        {
            if (progress.Allowed.Exists(problem.Contains) || !m_printed.Add(problem)) continue;
            progress.HasProblems = true;
            Console.Error.WriteLine($"{line}: {problem}");
        }

        return m_printed.Count > before;
    }

    void ILogTarget.LogMessage(LogType logType, string message)
    {
        if (logType == LogType.Warning) Console.WriteLine($"Warning: {message}");
        else if (logType != LogType.Log) Add($"an error was logged: {message}");
    }

    void ILogTarget.LogException(Exception exception, EngineObject? context, string builtMessage) =>
        Add($"an exception was logged: {WithoutDriver(builtMessage)}");

    /// <summary>The calls below the frame loop are the driver's own. Without them, what fails in each frame reads the same.</summary>
    static string WithoutDriver(string trace)
    {
        bool isDriver = false;
        return string.Join('\n', trace.Split('\n').Where(line =>
        {
            bool isCall = line.StartsWith("   at ", StringComparison.Ordinal);
            isDriver = isCall && (isDriver || line.StartsWith("   at Engine.Loop.FrameLoop.", StringComparison.Ordinal));
            return !isDriver;
        }));
    }
}
