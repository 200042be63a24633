namespace Engine.Drawing;

/// <summary>How particles stand in space.</summary>
public enum ParticleMode
{
    /// <summary>Each faces the camera.</summary>
    Facing,

    /// <summary>Faces the camera and is drawn out along its way.</summary>
    Stretched,

    /// <summary>Lies flat, like ripples on water.</summary>
    Flat,

    /// <summary>Tumbles freely, like paper.</summary>
    Tumbling,

    /// <summary>A small body, lit like any other.</summary>
    Mesh,
}
