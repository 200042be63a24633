using System.Numerics;
using Engine.Maths;

namespace Engine.UI;

/// <summary>
/// A letter in the text's rectangle. Its vertices and colours may be changed; see <see cref="Text.ApplyVertices"/>.
/// </summary>
public struct TextCharacter
{
    public int CodePoint { get; internal init; }

    /// <summary>False for spaces and line breaks, and for what didn't fit.</summary>
    public bool IsVisible { get; internal init; }

    public int Line { get; internal init; }

    /// <summary>The height on which the line stands.</summary>
    public float Baseline { get; internal init; }

    /// <summary>What the character covered when it was laid out.</summary>
    public Area Area { get; internal init; }

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public Corners<Vector3> Vertices;

    /// <summary>In the same order, as <see cref="Color.ToRgba32"/> gives them.</summary>
    public Corners<uint> Colors;

    /// <summary>The element of the markup that it came from.</summary>
    internal int Element { get; init; }

    /// <summary>The size of the letter.</summary>
    internal float Size { get; init; }
}
