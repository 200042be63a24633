namespace DorvoBrumo.Backend.Auth;

/// <summary>Who says who the player is.</summary>
public enum BackendAuthMode
{
    /// <summary>Nobody yet.</summary>
    None = 0,

    Backend = 1,

    /// <summary>The server has its own login switched off and takes Firebase's tokens.</summary>
    Legacy = 2,
}
