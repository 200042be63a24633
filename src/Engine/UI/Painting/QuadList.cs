using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI.Fonts;

namespace Engine.UI.Painting;

/// <summary>
/// A graphic's geometry: quads in local space, drawn in the order in which they were added. Each has four corners in the order
/// lower left, upper left, upper right, lower right; two that coincide make a triangle.
/// </summary>
public sealed class QuadList
{
    readonly List<Texture?> m_textures = [];
    CanvasVertex[] m_vertices = [];
    int m_count;

    /// <summary>The corners of all quads, to be changed in place.</summary>
    public Span<CanvasVertex> Vertices => m_vertices.AsSpan(0, m_count);

    internal List<Texture?> Textures => m_textures;

    /// <summary>Contains letters or additive images, which need more than the plain shader.</summary>
    internal bool HasMore { get; private set; }

    public void Clear()
    {
        m_count = 0;
        m_textures.Clear();
        HasMore = false;
    }

    /// <summary>Adds a quad and gives its four corners to be filled. Without a texture it is plain.</summary>
    public Span<CanvasVertex> Add(Texture? texture, QuadEdges smoothEdges = QuadEdges.None) =>
        Add(new CanvasVertex { Color = uint.MaxValue, Slot = SlotOf(texture), SmoothEdges = smoothEdges });

    /// <summary>Adds an upright quad in one colour, with part of a texture given by lower left and upper right corner.</summary>
    public void Add(Texture? texture, Area area, Vector4 coordinates, uint color, QuadEdges smoothEdges = QuadEdges.None) =>
        Place(Add(texture, smoothEdges), area, coordinates, color);

    /// <summary>Adds a quad that shows a part of the <see cref="GlyphPage"/>.</summary>
    internal Span<CanvasVertex> AddLetter(QuadKind kind)
    {
        HasMore = true;
        return Add(new CanvasVertex { Kind = kind });
    }

    /// <summary>Adds a quad that lets what lies behind shine through: 0 covers it, 1 only adds light.</summary>
    internal Span<CanvasVertex> AddLight(Texture? texture, float additive)
    {
        HasMore |= additive > 0;
        return Add(new CanvasVertex { Slot = SlotOf(texture), Amounts = (uint)(Math.Clamp(additive, 0, 1) * 255) });
    }

    /// <summary>Adds what another list holds.</summary>
    internal void Add(QuadList other, in Matrix4x4 toHere)
    {
        HasMore |= other.HasMore;
        for (int i = 0; i < other.m_count; i += 4)
        {
            var corners = Add(other.m_vertices[i]);
            for (int k = 0; k < 4; k++)
            {
                corners[k] = other.m_vertices[i + k];
                corners[k].Position = Vector3.Transform(corners[k].Position, toHere);
                if (other.m_textures.Count > 0) corners[k].Slot = SlotOf(other.m_textures[corners[k].Slot]);
            }
        }
    }

    Span<CanvasVertex> Add(scoped in CanvasVertex corner)
    {
        if (m_count == m_vertices.Length) Array.Resize(ref m_vertices, Math.Max(m_count * 2, 4));
        var corners = m_vertices.AsSpan(m_count, 4);
        m_count += 4;
        corners.Fill(corner);
        return corners;
    }

    internal static void Place(Span<CanvasVertex> corners, Area area, Vector4 coordinates, uint color)
    {
        var (min, max) = (area.Min, area.Max);
        (corners[0].Position, corners[0].Texture) = (new Vector3(min, 0), new Vector2(coordinates.X, coordinates.Y));
        (corners[1].Position, corners[1].Texture) = (new Vector3(min.X, max.Y, 0), new Vector2(coordinates.X, coordinates.W));
        (corners[2].Position, corners[2].Texture) = (new Vector3(max, 0), new Vector2(coordinates.Z, coordinates.W));
        (corners[3].Position, corners[3].Texture) = (new Vector3(max.X, min.Y, 0), new Vector2(coordinates.Z, coordinates.Y));
        foreach (ref var corner in corners) corner.Color = color;
    }

    byte SlotOf(Texture? texture)
    {
        for (int i = 0; i < m_textures.Count; i++)
        {
            if (ReferenceEquals(m_textures[i], texture)) return (byte)i;
        }

        if (m_textures.Count == SheetRun.MaxTextures)
            throw new InvalidOperationException($"A graphic can't use more than {SheetRun.MaxTextures} textures.");
        m_textures.Add(texture);
        return (byte)(m_textures.Count - 1);
    }
}

/// <summary>
/// The sides of a quad that are anti-aliased when slanted. Sprites with a clear margin don't need it; plain areas, photos and
/// cuts through a picture do.
/// </summary>
[Flags]
public enum QuadEdges : byte
{
    None = 0,
    Left = 1,
    Top = 2,
    Right = 4,
    Bottom = 8,
    All = 15,
}

/// <summary>How the shader fills a quad.</summary>
enum QuadKind : byte
{
    /// <summary>With a part of a picture.</summary>
    Picture,

    /// <summary>With the inside of a glyph, from its distance field.</summary>
    Letter,

    /// <summary>With what shows around a glyph: its outline over its shadow.</summary>
    LetterRim,
}
