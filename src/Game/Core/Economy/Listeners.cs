using Engine.Logging;

namespace Core.Economy;

/// <summary>Tells listeners one by one. One that fails is logged: it must neither silence the others nor undo what happened.</summary>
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
