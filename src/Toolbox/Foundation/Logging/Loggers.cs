namespace Foundation;

/// <summary>Ways to the log that put the tag of their owner before every line.</summary>
public static class Loggers
{
    extension(Log)
    {
        /// <summary>A logger that also writes in installs from a store. Keep it in a field.</summary>
        public static ILogger<T> GetLogger<T>(T? target) => new DefaultLogger<T>(target);
    }

    extension(Service service)
    {
        public string GetLogString(string text) => $"[{service.TypeName}] {text}";

        public void LogMessage(string text, EngineObject? context = null) => Log.Message(service.GetLogString(text), context);

        public void LogWarning(string text, EngineObject? context = null) => Log.Warning(service.GetLogString(text), context);

        public void LogError(string text, EngineObject? context = null) => Log.Error(service.GetLogString(text), context);

        public void LogException(Exception exception, EngineObject? context = null) =>
            Log.Exception(new ServiceException(service.GetLogString(exception.Message), exception), context);
    }
}
