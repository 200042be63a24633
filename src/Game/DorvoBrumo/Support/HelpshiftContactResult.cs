namespace DorvoBrumo.Support;

/// <summary>How an attempt to open the conversation with support ended.</summary>
public enum HelpshiftContactResult
{
    Opened,
    NotInstalled,
    Busy,
    BackendTimeout,
    BackendFailed,
}
