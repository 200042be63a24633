namespace Foundation;

/// <summary>Writes log lines prefixed with their owner's tag, in store builds too. Not thread-safe.</summary>
public interface ILogger
{
    void LogFormat(EngineObject? context, string format, params ReadOnlySpan<object?> args);

    void Log(object? message, EngineObject? context = null);

    void LogError(object? message, EngineObject? context = null);

    void LogWarning(object? message, EngineObject? context = null);

    void LogException(Exception exception, EngineObject? context = null);

    /// <summary>The line as it would be written.</summary>
    string Format(string format, params ReadOnlySpan<object?> args);

    /// <summary>Returns the exception, so that it can be thrown in one expression.</summary>
    Exception Exception(Exception ex);
}
