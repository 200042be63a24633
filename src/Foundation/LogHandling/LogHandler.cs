using System.Diagnostics;
using System.Globalization;
using System.Runtime.ExceptionServices;
using System.Text;
using Engine.Device;
using Engine.Logging;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation;

/// <summary>
/// Takes over the engine's log at the start: every line goes to the error reports' breadcrumbs, the log file and the further
/// targets. A failing target affects neither the others nor the caller; only those failures go to the previous handler.
/// </summary>
public sealed class LogHandler : ILogHandler
{
    const int KeptLogFiles = 30;
    const float SilentSample = 0.02f;

    static readonly List<ILogTarget> s_logTargets = [];
    static bool s_isInitialized;

    readonly ILogHandler m_defaultHandler;
    readonly LogFile m_logFile;

    LogHandler(ILogHandler defaultHandler)
    {
        m_defaultHandler = defaultHandler;
        m_logFile = LogFileUtils.CreateLogFile();
    }

    /// <summary>Installs the handler once. If the log file can't be opened, the log stays as it was and says so.</summary>
    public static void Initialize()
    {
        if (s_isInitialized) return;
        s_isInitialized = true;
        try
        {
            LogFileUtils.ClearLogs(KeptLogFiles);
            EngineLog.Handler = new LogHandler(EngineLog.Handler);
            AppDomain.CurrentDomain.UnhandledException += LogCrash;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"This run has no log file: {e.Message}");
        }
    }

    public static void AddTarget(ILogTarget target) => s_logTargets.Add(target);

    /// <summary>The runtime ends the program afterwards, and tells only a terminal why.</summary>
    static void LogCrash(object sender, UnhandledExceptionEventArgs crash)
    {
        if (crash.ExceptionObject is Exception exception) EngineLog.Exception(exception);
        LogFile.Current?.Flush();
    }

    public void Write(LogType logType, EngineObject? context, string text)
    {
        string message = text + Describe(context, " ( {0} ) ");
        Try("Error logging breadcrumb to the error reporter: ", () => Platform.ErrorReporter.AddBreadcrumb(message, logType));
        if (logType != LogType.Log)
            Try("Error logging message to the crash reporter: ", () => Platform.CrashReporter.Log(message));
        m_logFile.Write(logType, message);
        foreach (var target in s_logTargets)
        {
            try { target.LogMessage(logType, message); }
            catch (Exception e)
            {
                m_defaultHandler.WriteException(new InvalidOperationException("Error logging message in log target", e), context);
            }
        }
    }

    public void WriteException(Exception exception, EngineObject? context)
    {
        if (Find(exception, "safe") is true)
        {
            m_logFile.Write(LogType.Log, $"Safe exception --> {exception}");
            return;
        }

        if (string.IsNullOrWhiteSpace(exception.StackTrace)) GiveStackTrace(exception);
        string? additionalInfo = Find(exception, "additionalInfo")?.ToString();
        bool isSilent = Find(exception, ExceptionExtensions.SilentKey) is true;
        if (!isSilent || Random.Shared.NextSingle() < SilentSample) Report(exception, context, additionalInfo, isSilent);

        string text = Describe(context, " ( {0} ) -- ") + Describe(exception, additionalInfo);
        m_logFile.Write(LogType.Exception, text);
        foreach (var target in s_logTargets)
        {
            try { target.LogException(exception, context, text); }
            catch (Exception e)
            {
                m_defaultHandler.WriteException(
                    new InvalidOperationException("Error logging exception in log target", e), context);
            }
        }
    }

    /// <summary>Gives an exception that was created only to be logged the current stack trace.</summary>
    static void GiveStackTrace(Exception exception)
    {
        try { ExceptionDispatchInfo.SetRemoteStackTrace(exception, new StackTrace(2, true).ToString()); }
        catch (InvalidOperationException)
        {
            // It was thrown, and its class hides the trace.
        }
    }

    void Report(Exception exception, EngineObject? context, string? additionalInfo, bool isSilent)
    {
        string contextText = "Exception context: " + (ReferenceEquals(context, null) ? "null" : Describe(context, "{0}"));
        Try("Error logging exception to the crash reporter: ", () =>
        {
            Platform.CrashReporter.Log(contextText);
            if (!string.IsNullOrWhiteSpace(additionalInfo)) Platform.CrashReporter.Log("Additional info: " + additionalInfo);
            Platform.CrashReporter.LogException(exception);
        });
        Try("Error logging exception to the error reporter: ", () =>
        {
            var extras = new Dictionary<string, object>
            {
                ["qeb.context"] = contextText,
                ["qeb.frame"] = TimeUtility.FrameCount,
                ["qeb.time"] = TimeUtility.Time,
                ["qeb.silent"] = isSilent,
            };
            if (!string.IsNullOrWhiteSpace(additionalInfo)) extras["qeb.additional_info"] = additionalInfo;
            Platform.ErrorReporter.Capture(exception, extras);
        });
    }

    void Try(string failure, Action report)
    {
        try { report(); }
        catch (Exception e) { m_logFile.Write(LogType.Error, failure + e); }
    }

    /// <summary>The innermost cause first, with the additional information.</summary>
    static string Describe(Exception exception, string? additionalInfo)
    {
        var text = new StringBuilder();
        if (exception.InnerException is { } cause)
        {
            text.Append(Describe(cause, additionalInfo)).Append("\n\n Rethrown as: ");
            additionalInfo = null;
        }

        text.Append(exception.GetType().Name).Append(": ").Append(exception.Message);
        if (!string.IsNullOrWhiteSpace(additionalInfo)) text.Append(" (Additional info: ").Append(additionalInfo).Append(')');
        string trace = string.IsNullOrWhiteSpace(exception.StackTrace) ? "No stack trace available" : exception.StackTrace;
        return text.Append('\n').Append(trace).ToString();
    }

    static string Describe(EngineObject? context, string format)
    {
        if (ReferenceEquals(context, null)) return "";
        string name = context.IsDestroyed ? "destroyed " + context.GetType().Name
            : context is Component component ? component.Owner.Name
            : context.Name;
        return string.Format(CultureInfo.InvariantCulture, format, name);
    }

    /// <summary>The outermost exception that carries the value wins.</summary>
    static object? Find(Exception? exception, string key)
    {
        for (; exception != null; exception = exception.InnerException)
        {
            if (exception.Data.Contains(key)) return exception.Data[key];
        }

        return null;
    }
}
