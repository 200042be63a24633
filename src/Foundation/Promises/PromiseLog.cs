using Engine.Logging;

namespace Foundation.Promises;

/// <summary>Where the promise library writes.</summary>
static class PromiseLog
{
    public static void Message(string text) => EngineLog.Message(text);

    public static void Warning(string text) => EngineLog.Warning(text);

    public static void Exception(Exception exception) => EngineLog.Exception(exception);

    /// <summary>Crash reports take only a small sample of silent exceptions.</summary>
    public static T MarkSilent<T>(T exception) where T : Exception
    {
        exception.Data["silent"] = true;
        return exception;
    }
}
