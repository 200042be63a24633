namespace Engine.Drawing;

public enum ParticleShapeKind
{
    Point,

    /// <summary>Away from the middle of a ball.</summary>
    Sphere,

    /// <summary>The upper half of a ball.</summary>
    Dome,

    /// <summary>Up, out of a disc, spread by an angle.</summary>
    Cone,

    /// <summary>Up, from anywhere within a box.</summary>
    Box,

    /// <summary>Outwards from a disc that lies flat.</summary>
    Circle,

    /// <summary>Up, along the x axis.</summary>
    Line,

    /// <summary>Off the surface of a mesh.</summary>
    Mesh,

    /// <summary>Outwards from a ring that lies flat.</summary>
    Donut,

    /// <summary>Up, from wherever a picture can be seen. It stands upright and faces back along z.</summary>
    Picture,

    /// <summary>Up, from the twelve edges of a box.</summary>
    BoxEdges,
}
