using Engine.Logging;

namespace Engine.Device;

/// <summary>A reporter that sends nothing; errors only reach the local log file.</summary>
public sealed class NoReporter : IErrorReporter, ICrashReporter
{
    public void AddBreadcrumb(string message, LogType type) { }

    public void Capture(Exception exception, IReadOnlyDictionary<string, object> extras) { }

    public void Log(string text) { }

    public void SetKey(string key, string value) { }

    public void SetTag(string key, string value) { }

    public void SetUser(string? id) { }

    public void LogException(Exception exception) { }
}
