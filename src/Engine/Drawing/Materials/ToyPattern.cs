namespace Engine.Drawing;

/// <summary>What is painted on a toy in its second colour. The values must match patterns.glsl.</summary>
public enum ToyPattern
{
    Plain,

    /// <summary>A tin can: paper between bare rims, with a band of the second colour.</summary>
    Can,

    /// <summary>Stripes round the axis.</summary>
    Stripes,

    /// <summary>Bands one above the other.</summary>
    Bands,

    /// <summary>Wood, in as many planks as the pattern repeats.</summary>
    Planks,

    /// <summary>Boards round each side and one across.</summary>
    Crate,

    /// <summary>A parcel closed with tape.</summary>
    Parcel,

    Dots,
    Stone,
    Ice,

    /// <summary>One thin band round the middle.</summary>
    Band,

    /// <summary>Wood with its grain upright, whatever the shape.</summary>
    Post,

    /// <summary>Thin hoops, as on a barrel.</summary>
    Hoops,
}
