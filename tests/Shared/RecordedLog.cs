using Engine.Logging;
using Engine.Objects;

namespace Tests.Shared;

/// <summary>Records what is logged. A warning or an error that a test doesn't take fails it, and is shown in full.</summary>
sealed class RecordedLog : ILogHandler
{
    readonly Lock m_lock = new();
    readonly List<(string Text, string Details)> m_problems = [];
    readonly List<string> m_messages = [];

    /// <summary>All lines other than warnings and errors.</summary>
    public string[] Messages
    {
        get { lock (m_lock) return [.. m_messages]; }
    }

    /// <summary>The warnings and errors since the last call, each with its causes on the same line.</summary>
    public string[] TakeProblems()
    {
        lock (m_lock)
        {
            string[] problems = [.. m_problems.Select(static problem => problem.Text)];
            m_problems.Clear();
            return problems;
        }
    }

    /// <summary>Called at a test's end. What was logged in each frame is shown once.</summary>
    public void ExpectNoProblems()
    {
        var details = m_problems.DistinctBy(static problem => problem.Text).Select(static problem => problem.Details);
        if (m_problems.Count > 0) Assert.Fail("This was logged:\n" + string.Join("\n", details));
    }

    public void Write(LogType type, EngineObject? context, string text)
    {
        lock (m_lock)
        {
            if (type == LogType.Log) m_messages.Add(text);
            else m_problems.Add((text, text));
        }
    }

    public void WriteException(Exception exception, EngineObject? context)
    {
        string text = exception.Message;
        for (var cause = exception.InnerException; cause != null; cause = cause.InnerException) text += " <- " + cause.Message;
        lock (m_lock) m_problems.Add((text, exception.ToString()));
    }
}
