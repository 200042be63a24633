using Engine.Logging;
using Engine.Objects;

namespace Foundation;

/// <summary>The plain way to write to the log. Store builds drop its lines, except for exceptions.</summary>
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

    /// <summary>A logger that puts its owner's tag before every line and writes in every install. Keep it in a field.</summary>
    public static ILogger<T> GetLogger<T>(T? target) => new DefaultLogger<T>(target);
}
