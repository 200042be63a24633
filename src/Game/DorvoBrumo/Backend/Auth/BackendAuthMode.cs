namespace DorvoBrumo.Backend.Auth;

/// <summary>Which service authenticates the player.</summary>
public enum BackendAuthMode
{
    /// <summary>Not known yet.</summary>
    None = 0,

    Backend = 1,

    /// <summary>The server has its own login switched off and takes Firebase's tokens.</summary>
    Legacy = 2,
}
