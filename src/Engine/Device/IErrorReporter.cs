using Engine.Logging;

namespace Engine.Device;

/// <summary>Collects errors with their breadcrumbs. Any thread may call it.</summary>
public interface IErrorReporter
{
    void AddBreadcrumb(string message, LogType type);

    /// <summary>Goes with every later report.</summary>
    void SetTag(string key, string value);

    /// <summary>An anonymous id; null when nobody is signed in.</summary>
    void SetUser(string? id);

    void Capture(Exception exception, IReadOnlyDictionary<string, object> extras);
}
