namespace Core;

/// <summary>Invokes an event's handlers one by one. An exception is logged and doesn't stop the others.</summary>
static class Listeners
{
    public static void Notify(Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    public static void Notify<T>(Action<T>? listeners, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(value); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
