using Engine.Objects;

namespace Engine.Logging;

/// <summary>Receives every line of the log, from any thread.</summary>
public interface ILogHandler
{
    void Write(LogType type, EngineObject? context, string text);

    void WriteException(Exception exception, EngineObject? context);
}
