using Engine.Logging;

namespace Engine.Device;

/// <summary>Sends nothing: the log file on the player's disk is all there is.</summary>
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
