namespace Engine.Drawing;

/// <summary>How particles are oriented when drawn.</summary>
public enum ParticleMode
{
    /// <summary>Each faces the camera.</summary>
    Facing,

    /// <summary>Faces the camera and is stretched along its velocity.</summary>
    Stretched,

    /// <summary>Lies flat, like ripples on water.</summary>
    Flat,

    /// <summary>Turns to the camera, but never leans back or forth, like grass.</summary>
    Upright,

    /// <summary>Stands as the emitter does.</summary>
    Fixed,

    /// <summary>Tumbles freely, like paper.</summary>
    Tumbling,

    /// <summary>A small body, lit like any other.</summary>
    Mesh,

    /// <summary>Isn't seen itself, only its trail or light.</summary>
    Hidden,
}
