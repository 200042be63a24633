namespace Engine.Logging;

/// <summary>The severity of a log line; the numbers are stored and sent by crash reports.</summary>
public enum LogType
{
    Error = 0,
    Assert = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}
