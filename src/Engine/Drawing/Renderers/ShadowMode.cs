namespace Engine.Drawing;

public enum ShadowMode
{
    /// <summary>Throws no shadow.</summary>
    Off,

    On,

    /// <summary>Throws a shadow and is not seen itself.</summary>
    Only,
}
