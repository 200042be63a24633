namespace Foundation;

public static partial class Config
{
    /// <summary>
    /// Calls the listener with the old and the new value whenever the key's value changes; by default also at once, with the
    /// current value as both, if there is one.
    /// </summary>
    public static void AddListener<T>(string key, Action<T?, T?> listener, bool invokeImmediately = true) =>
        s_listeners.AddListener(key, listener, invokeImmediately);

    /// <summary>Ends the newest registration of the listener.</summary>
    public static void RemoveListener<T>(string key, Action<T?, T?> listener) => s_listeners.RemoveListener(key, listener);

    /// <summary>For repositories whose values arrive later: tells the listeners unless an earlier one hides the value.</summary>
    public static void NotifyValueAvailable(IConfigRepo repo, string key, string value)
    {
        if (!TryGetReaderRepo(key, out var reader) || reader == repo) s_listeners.NotifyValueChanged(key, null, value);
    }
}
