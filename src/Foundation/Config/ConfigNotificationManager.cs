namespace Foundation;

/// <summary>The listeners of each key. A listener of another type than the value's gets it converted.</summary>
sealed class ConfigNotificationManager
{
    /// <summary>A key's array is replaced, never changed, so that listeners may come and go during a notification.</summary>
    readonly Dictionary<string, ListenerWrapper[]> m_listeners = new(StringComparer.Ordinal);

    public void Clear() => m_listeners.Clear();

    public void AddListener<T>(string key, Action<T?, T?> listener, bool invokeImmediately)
    {
        var wrapper = new ListenerWrapper(listener, typeof(T), InvokeConverted<T>);
        m_listeners[key] = [.. m_listeners.GetValueOrDefault(key, []), wrapper];
        if (invokeImmediately && Config.TryGet(key, out T? value)) Invoke(wrapper, key, value, value);
    }

    public void RemoveListener<T>(string key, Action<T?, T?> listener)
    {
        if (!m_listeners.TryGetValue(key, out var listeners)) return;
        int index = Array.FindLastIndex(listeners, each => each.TargetType == typeof(T) && each.Listener.Equals(listener));
        if (index < 0) return;
        listeners[index].IsRemoved = true;
        m_listeners[key] = [.. listeners.AsSpan(0, index), .. listeners.AsSpan(index + 1)];
    }

    /// <summary>
    /// The newest listener is called first. One that is added or removed meanwhile isn't called for this change.
    /// </summary>
    public void NotifyValueChanged<T>(string key, T? oldValue, T? newValue)
    {
        if (!m_listeners.TryGetValue(key, out var listeners)) return;
        for (int i = listeners.Length - 1; i >= 0; i--)
        {
            if (!listeners[i].IsRemoved) Invoke(listeners[i], key, oldValue, newValue);
        }
    }

    static void Invoke<T>(ListenerWrapper wrapper, string key, T? oldValue, T? newValue)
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

    static void Report(string text, Exception cause) => Log.Exception(new InvalidOperationException(text, cause));

    static void InvokeConverted<T>(Delegate listener, object? oldValue, object? newValue)
    {
        var converted = Convert<T>(newValue, "new");
        ((Action<T?, T?>)listener)(oldValue == null ? converted : Convert<T>(oldValue, "old"), converted);
    }

    static T Convert<T>(object? value, string which)
    {
        // Text is parsed as a read parses it. The untyped conversion would turn a typo of the server into a zero.
        if (value is string text) return TypeConverter.Convert<string, T>(text);
        return (T)((value == null ? null : TypeConverter.Convert(value, typeof(T))) ?? throw new InvalidCastException(
            $"Failed to convert {which} value of type {value?.GetType().Name} "
            + $"to listener type {typeof(T).Name}. Value: {value}"));
    }

    sealed record ListenerWrapper(Delegate Listener, Type TargetType, Action<Delegate, object?, object?> InvokeConverted)
    {
        public bool IsRemoved { get; set; }
    }
}
