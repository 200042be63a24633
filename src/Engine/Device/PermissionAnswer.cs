namespace Engine.Device;

/// <summary>What the player said when the system asked for them to be disturbed.</summary>
public enum PermissionAnswer
{
    Granted,
    Denied,

    /// <summary>And the system won't ask again.</summary>
    DeniedForGood,
}
