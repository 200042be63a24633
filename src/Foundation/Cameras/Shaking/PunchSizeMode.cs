namespace Foundation.Cameras;

/// <summary>How far the view jumps back for a moment.</summary>
public enum PunchSizeMode
{
    None,
    Tiny,
    Medium,
    Epic,
}
