using Engine.Logging;
using Engine.Objects;

namespace Foundation;

/// <summary>An additional destination for log lines.</summary>
public interface ILogTarget
{
    void LogMessage(LogType logType, string message);

    void LogException(Exception exception, EngineObject? context, string builtMessage);
}
