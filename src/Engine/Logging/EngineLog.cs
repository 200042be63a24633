using Engine.Objects;

namespace Engine.Logging;

/// <summary>The process-wide log. Any thread may write; a new handler gets all lines from then on.</summary>
public static class EngineLog
{
    public static ILogHandler Handler { get; set; } = new ConsoleLogHandler();

    public static void Message(string text, EngineObject? context = null) => Write(LogType.Log, text, context);

    public static void Warning(string text, EngineObject? context = null) => Write(LogType.Warning, text, context);

    public static void Error(string text, EngineObject? context = null) => Write(LogType.Error, text, context);

    public static void Write(LogType type, string text, EngineObject? context = null) => Handler.Write(type, context, text);

    public static void Exception(Exception exception, EngineObject? context = null) => Handler.WriteException(exception, context);

    /// <summary>Logs an exception from a callback: names the class and method that failed and keeps the cause.</summary>
    public static void CallbackFailed(object target, string method, Exception cause) =>
        Exception(new CallbackException($"Exception in {target.GetType().Name}.{method}()", cause), target as EngineObject);
}
