using Engine.Objects;

namespace Engine.Logging;

/// <summary>Writes to the terminal that started the program: problems to its error stream, the rest to its output.</summary>
public sealed class ConsoleLogHandler : ILogHandler
{
    public void Write(LogType type, EngineObject? context, string text) =>
        (type == LogType.Log ? Console.Out : Console.Error).WriteLine(type == LogType.Log ? text : $"{type}: {text}");

    public void WriteException(Exception exception, EngineObject? context) => Console.Error.WriteLine(exception);
}
