namespace Foundation.Cameras;

/// <summary>The strength of a brief zoom-out of the view.</summary>
public enum PunchSizeMode
{
    None,
    Tiny,
    Medium,
    Epic,
}
