using System.Numerics;

namespace Engine.Drawing;

/// <summary>Cuts sprites into quads.</summary>
static class SpriteQuads
{
    const int MostPieces = 64;

    /// <param name="flip">-1 mirrors an axis.</param>
    public static void AddSimple(QuadBatch quads, Sprite sprite, in Matrix4x4 place, Vector2 flip, uint color)
    {
        var size = sprite.Size;
        Add(quads, place, flip, -sprite.Pivot * size, (Vector2.One - sprite.Pivot) * size, sprite.TextureCoordinates, color);
    }

    /// <summary>The sprite at any size, with its border kept and the rest stretched or repeated.</summary>
    public static void AddSized(
        QuadBatch quads, Sprite sprite, Vector2 size, bool tiles, in Matrix4x4 place, Vector2 flip, uint color)
    {
        Span<Piece> columns = stackalloc Piece[MostPieces], rows = stackalloc Piece[MostPieces];
        var border = sprite.DesignBorder / sprite.PixelsPerUnit;
        columns = columns[..Cut(columns, size.X, sprite.Size.X, border.X, border.Z, tiles)];
        rows = rows[..Cut(rows, size.Y, sprite.Size.Y, border.Y, border.W, tiles)];
        var (uv, corner) = (sprite.TextureCoordinates, -sprite.Pivot * size);
        var (uvMin, uvSize) = (new Vector2(uv.X, uv.Y), new Vector2(uv.Z - uv.X, uv.W - uv.Y));
        foreach (var row in rows)
        {
            foreach (var column in columns)
            {
                var from = uvMin + new Vector2(column.From, row.From) * uvSize;
                var to = uvMin + new Vector2(column.To, row.To) * uvSize;
                Add(
                    quads, place, flip,
                    corner + new Vector2(column.Start, row.Start), corner + new Vector2(column.End, row.End),
                    new Vector4(from, to.X, to.Y), color);
            }
        }
    }

    /// <summary>Divides one axis: the lower border, the middle once or many times, the upper border.</summary>
    static int Cut(Span<Piece> pieces, float length, float natural, float low, float high, bool tiles)
    {
        // Where both borders don't fit, they share what there is.
        float squeeze = MathF.Min(1, length / MathF.Max(low + high, 1e-6f));
        float from = low / natural, to = 1 - high / natural;
        float start = low * squeeze, end = length - high * squeeze;
        int count = 0;
        if (low > 0) pieces[count++] = new Piece(0, start, 0, from);
        float tile = tiles ? natural - low - high : end - start;
        while (end - start > 1e-5f && tile > 0 && count < pieces.Length - 1)
        {
            float part = MathF.Min(tile, end - start);
            pieces[count++] = new Piece(start, start + part, from, from + (to - from) * (part / tile));
            start += part;
        }

        if (high > 0) pieces[count++] = new Piece(end, length, to, 1);
        return count;
    }

    static void Add(QuadBatch quads, in Matrix4x4 place, Vector2 flip, Vector2 min, Vector2 max, Vector4 uv, uint color)
    {
        var (center, half) = ((min + max) / 2 * flip, (max - min) / 2 * flip);
        quads.Add(new Quad(
            Vector3.Transform(new Vector3(center, 0), place),
            color,
            Vector3.TransformNormal(new Vector3(half.X, 0, 0), place),
            Vector3.TransformNormal(new Vector3(0, half.Y, 0), place),
            uv));
    }

    /// <summary>An interval on one axis, and the part of the texture that fills it.</summary>
    readonly record struct Piece(float Start, float End, float From, float To);
}
