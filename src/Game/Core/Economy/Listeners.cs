using Engine.Logging;

namespace Core.Economy;

/// <summary>Tells listeners one by one. A failing one is logged: it must not silence the others or undo what happened.</summary>
static class Listeners
{
    public static void Tell(Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(); }
            catch (Exception exception) { EngineLog.Exception(exception); }
        }
    }

    public static void Tell<T>(Action<T>? listeners, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(value); }
            catch (Exception exception) { EngineLog.Exception(exception); }
        }
    }
}
