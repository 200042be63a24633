namespace Engine.Drawing;

public enum ShadowMode
{
    /// <summary>Casts no shadow.</summary>
    Off,

    On,

    /// <summary>Casts a shadow but isn't drawn itself.</summary>
    Only,
}
