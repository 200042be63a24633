using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>Shows a texture, or a part of it: photos, drawn pictures, scrolling patterns.</summary>
public sealed class RawImage : Graphic, IPictured
{
    [Authored] public Texture? Texture { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>What shows of the texture, as shares of it. Beyond the texture's edges it is repeated.</summary>
    [Authored] public Area Part { get; set { if (Set(ref field, value)) SetDirty(); } } = new(0, 0, 1, 1);

    Texture? IPictured.Picture => Texture;

    protected override void Draw(QuadList quads)
    {
        var (min, max) = (Part.Min, Part.Max);
        if (Texture != null && (MathF.Min(min.X, min.Y) < 0 || MathF.Max(max.X, max.Y) > 1)) Texture.Repeats = true;
        quads.Add(Texture, Rect.Area, new Vector4(min, max.X, max.Y), Color.ToRgba32(), QuadEdges.All);
    }
}
