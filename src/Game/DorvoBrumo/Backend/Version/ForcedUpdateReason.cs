namespace DorvoBrumo.Backend.Version;

/// <summary>What triggered the forced update.</summary>
public enum ForcedUpdateReason
{
    None = 0,

    /// <summary>The server's settings name a higher minimum build.</summary>
    RemoteConfig = 1,

    /// <summary>The account's save was written by a newer build.</summary>
    NewerSave = 2,

    /// <summary>The server has refused this build at the login or at an upload.</summary>
    Server = 3,

    Debug = 4,
}
