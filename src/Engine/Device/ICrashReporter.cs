namespace Engine.Device;

/// <summary>Reports crashes to the developers, with the last lines of the log and a few keys. Any thread may call it.</summary>
public interface ICrashReporter
{
    void Log(string text);

    void SetKey(string key, string value);

    /// <summary>An anonymous id.</summary>
    void SetUser(string id);

    void LogException(Exception exception);
}
