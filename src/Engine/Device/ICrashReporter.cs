namespace Engine.Device;

/// <summary>Collects what led to a failure and sends it to the makers. Any thread may call it, and it never throws.</summary>
public interface ICrashReporter
{
    void AddBreadcrumb(string text);

    void SetTag(string key, string value);

    void Capture(Exception exception, IReadOnlyDictionary<string, string>? extras = null);
}
