namespace DorvoBrumo.Backend.Auth;

/// <summary>How long a secret has to last.</summary>
public enum SecureScope
{
    None = 0,

    /// <summary>Beyond a reinstall, where the system can.</summary>
    Persistent = 1,

    /// <summary>Never to be carried to another device.</summary>
    DeviceOnly = 2,
}
