using Engine.Logging;

namespace Foundation;

/// <summary>Who wants to hear of which key. A listener of another type than the value's gets it converted.</summary>
sealed class ConfigNotificationManager
{
    readonly Dictionary<string, List<ListenerWrapper>> m_listeners = new(StringComparer.Ordinal);

    public void Clear() => m_listeners.Clear();

    public void AddListener<T>(string key, Action<T?, T?> listener, bool invokeImmediately)
    {
        if (!m_listeners.TryGetValue(key, out var listeners)) m_listeners[key] = listeners = new List<ListenerWrapper>(4);
        var wrapper = new ListenerWrapper(listener, typeof(T), InvokeConverted<T>);
        listeners.Add(wrapper);
        if (invokeImmediately && Config.TryGet(key, out T? value)) Invoke(wrapper, key, value, value);
    }

    public void RemoveListener<T>(string key, Action<T?, T?> listener)
    {
        if (!m_listeners.TryGetValue(key, out var listeners)) return;
        int index = listeners.FindLastIndex(each => each.TargetType == typeof(T) && each.Listener.Equals(listener));
        if (index >= 0) listeners.RemoveAt(index);
    }

    /// <summary>The newest listener hears first.</summary>
    public void NotifyValueChanged<T>(string key, T? oldValue, T? newValue)
    {
        if (!m_listeners.TryGetValue(key, out var listeners)) return;
        for (int i = listeners.Count - 1; i >= 0; i--)
        {
            // A listener may remove itself and others.
            if (i < listeners.Count) Invoke(listeners[i], key, oldValue, newValue);
        }
    }

    static void Invoke<T>(in ListenerWrapper wrapper, string key, T? oldValue, T? newValue)
    {
        string targetType = wrapper.TargetType.Name;
        if (wrapper.Listener is Action<T?, T?> listener)
        {
            try { listener(oldValue, newValue); }
            catch (Exception exception)
            {
                Report(
                    $"Failed to invoke listener for key {key} and new value of type {typeof(T).Name} "
                        + $"and listener type {targetType}",
                    exception);
            }
            return;
        }

        try { wrapper.InvokeConverted(wrapper.Listener, oldValue, newValue); }
        catch (Exception exception)
        {
            Report($"Listener type {targetType} does not match the value type {typeof(T).Name}, failed to convert.", exception);
        }
    }

    static void Report(string text, Exception cause) => EngineLog.Exception(new InvalidOperationException(text, cause));

    static void InvokeConverted<T>(Delegate listener, object? oldValue, object? newValue)
    {
        var converted = (T?)Convert(newValue, "new");
        ((Action<T?, T?>)listener)(oldValue == null ? converted : (T?)Convert(oldValue, "old"), converted);

        static object Convert(object? value, string which) =>
            (value == null ? null : TypeConverter.Convert(value, typeof(T))) ?? throw new InvalidCastException(
                $"Failed to convert {which} value of type {value?.GetType().Name} "
                + $"to listener type {typeof(T).Name}. Value: {value}");
    }

    readonly record struct ListenerWrapper(
        Delegate Listener, Type TargetType, Action<Delegate, object?, object?> InvokeConverted);
}
