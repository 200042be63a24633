using Engine.Logging;
using Engine.Objects;

namespace Foundation;

/// <summary>One more place where the log goes.</summary>
public interface ILogTarget
{
    void LogMessage(LogType logType, string message);

    void LogException(Exception exception, EngineObject? context, string builtMessage);
}
