using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Computes the light-space bounds of the part of a camera's view that lies within a slab above the floor.</summary>
public sealed class MainLightShadowFit
{
    const int RaysASide = 17;
    const float MarginTexels = 8, MarginUnits = 0.5f;

    /// <summary>Objects up to this height still cast a shadow.</summary>
    const float CasterHeight = 40;

    /// <summary>A slab that changes by less than this keeps its box.</summary>
    const float SlabTolerance = 1e-5f;

    const double LogInterval = 10;

    (Matrix4x4 Place, Matrix4x4 Projection, Matrix4x4 Light, int Resolution, float StockSide) m_key;
    Vector4 m_slabKey;
    Bounds? m_box;
    double m_lastLog = double.NegativeInfinity;
    float m_lastSide;

    /// <summary>
    /// Null if the camera doesn't see the slab, or if the sun's default bounds are no larger. Cached until an input changes.
    /// </summary>
    public Bounds? Apply(Camera camera, in Matrix4x4 lightView, in Slab slab)
    {
        var key = (camera.Owner.LocalToWorld, camera.Projection, lightView, slab.Resolution, slab.StockSide);
        var slabKey = new Vector4(slab.Floor, slab.Height, slab.Near, slab.Distance);
        if (key == m_key && Vector4.Distance(slabKey, m_slabKey) < SlabTolerance) return m_box;
        (m_key, m_slabKey, m_box) = (key, slabKey, Fit(camera, lightView, slab));
        if (m_box is { } box) Report(box, slab);
        return m_box;
    }

    static Bounds? Fit(Camera camera, in Matrix4x4 lightView, in Slab slab)
    {
        var seen = MeasureView(camera, lightView, slab);
        if (seen.IsEmpty) return null;
        float side = MathF.Max(seen.Size.X, seen.Size.Y);
        side = MathF.Ceiling(2 * (side + 2 * (side * MarginTexels / slab.Resolution + MarginUnits))) / 2;
        if (side >= slab.StockSide) return null;

        // Snapped to whole texels, so that shadow edges don't crawl while the camera moves.
        float texel = side / slab.Resolution;
        var corner = texel * new Vector2(
            MathF.Floor((seen.Center.X - side / 2) / texel), MathF.Floor((seen.Center.Y - side / 2) / texel));
        float near = seen.Min.Z, top = slab.Floor + MathF.Max(slab.Height, CasterHeight);
        var up = Vector3.TransformNormal(Vector3.UnitY, lightView);
        for (int k = 0; k < 4 && up.Z < -1e-4f; k++)
        {
            float height = Vector2.Dot(corner + side * new Vector2(k & 1, k >> 1), up.AsVector2());
            near = MathF.Min(near, (top - height) / up.Z);
        }

        return new Bounds(
            new Vector3(corner, MathF.Floor(near - 1)), new Vector3(corner + new Vector2(side), MathF.Ceiling(seen.Max.Z + 1)));
    }

    /// <summary>The bounds of the points where view rays enter and leave the slab, and of their shadows on the floor.</summary>
    static Bounds MeasureView(Camera camera, in Matrix4x4 lightView, in Slab slab)
    {
        var seen = Bounds.Empty;
        var (eye, forward) = (camera.Owner.Position, camera.Owner.Forward);
        float lightY = lightView.M23, below = slab.Floor - eye.Y, above = below + slab.Height;
        for (int i = 0; i < RaysASide * RaysASide; i++)
        {
            var way =
                Vector3.Normalize(camera.ViewportToRay(new Vector2(i / RaysASide, i % RaysASide) / (RaysASide - 1)).Direction);
            float from = MathF.Max(camera.NearClip, slab.Near) / MathF.Max(Vector3.Dot(forward, way), 1e-4f), to = slab.Distance;
            if (MathF.Abs(way.Y) >= 1e-5f)
            {
                from = MathF.Max(from, MathF.Min(below / way.Y, above / way.Y));
                to = MathF.Min(to, MathF.Max(below / way.Y, above / way.Y));
            }
            else if (below > 0 || above < 0) continue;

            for (int end = 0; end < 2 && from < to; end++)
            {
                var point = eye + way * (end == 0 ? from : to);
                var lit = Vector3.Transform(point, lightView);
                float toFloor = lightY < -0.001f ? MathF.Max((slab.Floor - point.Y) / lightY, 0) : 0;
                seen = seen.Union(lit).Union(lit + toFloor * Vector3.UnitZ);
            }
        }

        return seen;
    }

    void Report(in Bounds box, in Slab slab)
    {
        float side = box.Size.X;
        bool isNews = MathF.Abs(side - m_lastSide) > 0.001f && Time.SinceStart - m_lastLog > LogInterval;
        m_lastSide = side;
        if (!isNews) return;
        m_lastLog = Time.SinceStart;
        Log.Message($"[MainLightShadow] fit: box {side:F1} m ({slab.Resolution / side:F2} texels/m at {slab.Resolution}, "
            + $"the sun's own {slab.Resolution / slab.StockSide:F2}), depth [{box.Min.Z}, {box.Max.Z}], "
            + $"slab {slab.Floor:F2} + {slab.Height:F1} m, distance {slab.Distance:F0} m");
    }

    /// <param name="Floor">Its height in the world.</param>
    /// <param name="Height">Of the slab above it.</param>
    /// <param name="Near">From the camera to where shadows begin.</param>
    /// <param name="Distance">From the camera to where they end.</param>
    /// <param name="Resolution">Of the shadow map.</param>
    /// <param name="StockSide">The side of the sun's default shadow box.</param>
    public readonly record struct Slab(float Floor, float Height, float Near, float Distance, int Resolution, float StockSide);
}
