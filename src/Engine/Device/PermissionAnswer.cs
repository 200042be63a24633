namespace Engine.Device;

/// <summary>The player's answer to the request for permission to show notifications.</summary>
public enum PermissionAnswer
{
    Granted,
    Denied,

    /// <summary>Denied, and the system won't ask again.</summary>
    DeniedForGood,
}
