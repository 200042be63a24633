using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Plastic, painted wood, tin, stone, ice or glass. All toys of one shape are drawn in one call, whatever their materials.
/// </summary>
public sealed class ToyMaterial : Material
{
    public static readonly ShaderProperty SecondColorValue = new("_SecondColor");
    public static readonly ShaderProperty ThirdColorValue = new("_ThirdColor");
    public static readonly ShaderProperty SurfaceValue = new("_Surface");
    public static readonly ShaderProperty PatternValue = new("_Pattern");

    [Authored] public Color BaseColor { get; set; } = Color.White;

    [Authored] public Color SecondColor { get; set; } = Color.White;

    [Authored] public Color ThirdColor { get; set; } = Color.White;

    [Authored] public ToyPattern Pattern { get; set; }

    /// <summary>How often the pattern repeats.</summary>
    [Authored] public float Repeats { get; set; } = 1;

    [Authored] public ToyFigure Figure { get; set; }

    /// <summary>The figure's size as a part of the side that it stands on.</summary>
    [Authored] public float FigureSize { get; set; } = 0.5f;

    /// <summary>On round bodies: how many figures stand round the axis. 0 paints the sides of a box.</summary>
    [Authored] public int FiguresAround { get; set; }

    /// <summary>0 is matte, 1 like a mirror.</summary>
    [Authored] public float Gloss { get; set; } = 0.35f;

    /// <summary>Brightness of edges that turn away from the viewer.</summary>
    [Authored] public float Rim { get; set; } = 0.25f;

    /// <summary>Light of its own.</summary>
    [Authored] public float Glow { get; set; }

    /// <summary>The radius of edges, for the shapes that need no file.</summary>
    [Authored] public float Edge { get; set; } = 0.08f;

    /// <summary>1 is clear glass. Needs <see cref="BlendMode.Normal"/>.</summary>
    [Authored] public float Glass { get; set; }

    protected override string LeanVariant =>
        Pattern != default ? base.LeanVariant : Figure != ToyFigure.None ? "ONLY_FIGURE" : "ONLY_COLOR";

    public override void OnLoaded()
    {
        base.OnLoaded();
        Values.Set(ColorValue, BaseColor);
        Values.Set(SecondColorValue, With(SecondColor, Repeats));
        Values.Set(ThirdColorValue, With(ThirdColor, FigureSize));
        Values.Set(SurfaceValue, new Vector4(Gloss, Rim, Glow, Edge));
        Values.Set(PatternValue, new Vector4((int)Pattern, (int)Figure, Glass, FiguresAround));

        static Vector4 With(Color color, float number) => color.ToVector4() with { W = number };
    }
}

/// <summary>What is painted on the sides of a toy in its third colour. The values must match patterns.glsl.</summary>
public enum ToyFigure
{
    None,
    Star,
    Heart,
    Circle,

    /// <summary>Two arrows: this side up.</summary>
    ArrowsUp,

    /// <summary>The letters TNT.</summary>
    Explosive,

    Smile,
}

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
