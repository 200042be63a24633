using Engine.Logging;

namespace DorvoBrumo.Ads;

/// <summary>The log of the ads, under the name of their service.</summary>
static class AdLog
{
    const string Prefix = "[AppLovinMaxService] ";

    public static void Warning(string text) => EngineLog.Warning(Prefix + text);

    public static void Error(string text) => EngineLog.Error(Prefix + text);

    public static void Exception(Exception exception) => EngineLog.Exception(exception);

    public static void Exception(string text, Exception cause) => Exception(new InvalidOperationException(Prefix + text, cause));

    /// <summary>Runs a callback or bookkeeping step and logs its failure, which must not interrupt an ad.</summary>
    public static void Guard(string failure, Action action)
    {
        try { action(); }
        catch (Exception exception) { Exception(failure, exception); }
    }
}
