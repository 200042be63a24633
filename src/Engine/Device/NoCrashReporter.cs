namespace Engine.Device;

/// <summary>Sends nothing: the log file on the player's disk is all there is.</summary>
public sealed class NoCrashReporter : ICrashReporter
{
    public void AddBreadcrumb(string text) { }

    public void SetTag(string key, string value) { }

    public void Capture(Exception exception, IReadOnlyDictionary<string, string>? extras = null) { }
}
