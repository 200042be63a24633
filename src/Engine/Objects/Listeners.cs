using Engine.Logging;

namespace Engine.Objects;

/// <summary>Calls an event's listeners one by one. What one throws is logged and doesn't stop the others.</summary>
public static class Listeners
{
    /// <summary>Cancels a token, whose callbacks are listeners like any others.</summary>
    public static void Cancel(CancellationTokenSource? source)
    {
        try { source?.Cancel(); }
        catch (AggregateException failures)
        {
            foreach (var exception in failures.InnerExceptions) EngineLog.Exception(exception);
        }
    }

    /// <param name="listeners">An event.</param>
    /// <param name="report">Logs a failure in words of its own.</param>
    public static void Notify(Action? listeners, Action<Exception>? report = null)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(); }
            catch (Exception exception) { Report(exception, report); }
        }
    }

    /// <inheritdoc cref="Notify(Action, Action{Exception})"/>
    public static void Notify<T>(Action<T>? listeners, T value, Action<Exception>? report = null)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(value); }
            catch (Exception exception) { Report(exception, report); }
        }
    }

    public static void Notify<T1, T2>(Action<T1, T2>? listeners, T1 first, T2 second)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(first, second); }
            catch (Exception exception) { EngineLog.Exception(exception); }
        }
    }

    static void Report(Exception exception, Action<Exception>? report)
    {
        if (report != null) report(exception);
        else EngineLog.Exception(exception);
    }
}
