using Engine.Logging;
using Engine.Objects;

namespace Foundation;

/// <summary>Repeats the log on the terminal that started the game: problems on its error stream, others on its output.</summary>
public sealed class ConsoleLogTarget : ILogTarget
{
    readonly ConsoleLogHandler m_console = new();

    public void LogMessage(LogType logType, string message) => m_console.Write(logType, null, message);

    public void LogException(Exception exception, EngineObject? context, string builtMessage) =>
        m_console.Write(LogType.Exception, null, builtMessage);
}
