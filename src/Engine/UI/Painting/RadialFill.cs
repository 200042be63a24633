using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Engine.UI.Painting;

/// <summary>Builds the quads of a radial fill, starting at the top.</summary>
static class RadialFill
{
    public static void Add(QuadList quads, Sprite? sprite, Area area, float amount, bool clockwise, uint color)
    {
        if (amount <= 0) return;
        var texture = sprite != null ? sprite.Texture : null;
        var coordinates = sprite != null ? sprite.TextureCoordinates : default;

        // The hand's way around the edge in eighths of a turn: corners are odd, the middles of the sides even.
        float end = amount * 8;
        var last = PointAt(0);
        for (float at = 0; at < end;)
        {
            float next = MathF.Min(at == 0 ? 1 : at + 2, end);
            var point = PointAt(next);
            var cut = (at == 0 ? QuadEdges.Left : 0) | (next == end ? QuadEdges.Top : 0);
            var corners = quads.Add(texture, cut);
            Set(ref corners[0], last);
            Set(ref corners[1], new Vector2(0.5f));
            Set(ref corners[2], point);
            Set(ref corners[3], point);
            (at, last) = (next, point);
        }

        Vector2 PointAt(float eighths)
        {
            float angle = eighths * MathF.PI / 4;
            var direction = new Vector2(clockwise ? MathF.Sin(angle) : -MathF.Sin(angle), MathF.Cos(angle));
            return new Vector2(0.5f) + direction / (2 * MathF.Max(MathF.Abs(direction.X), MathF.Abs(direction.Y)));
        }

        void Set(ref CanvasVertex corner, Vector2 share)
        {
            corner.Position = new Vector3(area.At(share), 0);
            corner.Texture = new Vector2(
                float.Lerp(coordinates.X, coordinates.Z, share.X),
                float.Lerp(coordinates.Y, coordinates.W, share.Y));
            corner.Color = color;
        }
    }
}
