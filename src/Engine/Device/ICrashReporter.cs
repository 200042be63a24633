namespace Engine.Device;

/// <summary>Tells the makers of crashes, with the last lines of the log and a few keys. Any thread may call it.</summary>
public interface ICrashReporter
{
    void Log(string text);

    void SetKey(string key, string value);

    void LogException(Exception exception);
}
