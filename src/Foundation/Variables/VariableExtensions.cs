namespace Foundation;

/// <summary>
/// Listeners for a variable's changes, whether made through it, by another writer of its key, or by the server.
/// </summary>
public static class VariableExtensions
{
    /// <summary>The listener made for each handler of a variable, by which it is removed.</summary>
    static readonly Dictionary<(Variable Variable, object Handler), Delegate> s_listeners = new(64);

    /// <summary>Registering again replaces the first. Priority counts only for variables that point to engine objects.</summary>
    /// <param name="variable">The variable to follow.</param>
    /// <param name="handler">The listener.</param>
    /// <param name="priority">Decides the order in which listeners are called.</param>
    /// <param name="invokeImmediately">Call the handler at once with the current value as old and new.</param>
    public static void AddValueChangedListener<T>(
        this Variable<T> variable, IEventHandler<ChangeEvent<T>> handler,
        Priority priority = Priority.Normal, bool invokeImmediately = false)
    {
        if (!Config.IsValidType<T>())
        {
            Variable.AddValueChangedListener(variable, handler, priority);
            return;
        }

        variable.RemoveValueChangedListener(handler);
        Action<T?, T?> listener = (oldValue, newValue) =>
        {
            var change = new ChangeEvent<T>(variable.Key, oldValue!, newValue!);
            handler.OnEventReceived(ref change);
        };
        s_listeners[(variable, handler)] = listener;
        Config.AddListener(variable.ConfigName, listener, invokeImmediately);
    }

    public static void RemoveValueChangedListener<T>(this Variable<T> variable, IEventHandler<ChangeEvent<T>> handler)
    {
        if (!Config.IsValidType<T>()) Variable.RemoveValueChangedListener(variable, handler);
        else if (s_listeners.Remove((variable, handler), out var listener))
            Config.RemoveListener(variable.ConfigName, (Action<T?, T?>)listener);
    }
}
