using Engine.Logging;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// How everything above the engine writes to the log. A line begins with its owner in brackets, such as "[Shop] ". Installs from
/// a store log exceptions only.
/// </summary>
public static class Log
{
    public static void Message(string msg, EngineObject? context = null)
    {
        if (ApplicationUtility.IsSandbox) EngineLog.Message(msg, context != null ? context : null);
    }

    public static void Warning(string warning, EngineObject? context = null)
    {
        if (ApplicationUtility.IsSandbox) EngineLog.Warning(warning, context);
    }

    public static void Error(string error, EngineObject? context = null)
    {
        if (ApplicationUtility.IsSandbox) EngineLog.Error(error, context);
    }

    public static void Exception(Exception ex, EngineObject? context = null) => EngineLog.Exception(ex, context);

    /// <summary>Runs a step whose failure is logged, and doesn't stop what comes after it.</summary>
    public static void Guard(Action step)
    {
        try { step(); }
        catch (Exception e) { Exception(e); }
    }

    /// <inheritdoc cref="Guard(Action)"/>
    /// <param name="failure">What it means if the step fails, such as "[Shop] Failed to read the prices".</param>
    public static void Guard(string failure, Action step)
    {
        try { step(); }
        catch (Exception e) { Exception(new InvalidOperationException(failure, e)); }
    }
}
