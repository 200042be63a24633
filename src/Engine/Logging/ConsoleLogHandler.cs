using Engine.Objects;

namespace Engine.Logging;

/// <summary>Writes to the terminal that started the program: problems to its error stream, the rest to its output.</summary>
public sealed class ConsoleLogHandler : ILogHandler
{
    public void Write(LogType type, EngineObject? context, string text)
    {
        try { (type == LogType.Log ? Console.Out : Console.Error).WriteLine(type == LogType.Log ? text : $"{type}: {text}"); }
        catch (IOException)
        {
            // Many desktops keep in a file what programs print. When the disk is full, the game goes on.
        }
    }

    public void WriteException(Exception exception, EngineObject? context) => Write(LogType.Exception, context, exception.ToString());
}
