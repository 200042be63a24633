using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// A flat band round something that stands in the water. Its shader sends rings of foam from the inner edge out.
/// </summary>
public sealed class WaterFloatRing : Component
{
    const int SegmentsPerCorner = 8, EllipseSegments = 72, RectangleSegments = 4 * (SegmentsPerCorner + 1);
    const float CornerRadius = 0.6f;

    static readonly ShaderProperty s_opacity = new("_Opacity"), s_startTime = new("_RingStartTime");
    static readonly ShaderProperty s_speed = new("_RingSpeed"), s_count = new("_RingCount");

    (Vector2 Size, bool Round, float Width)? m_built;
    float m_fade = 1;

    /// <summary>The rings are still spreading from the inner edge for the first time.</summary>
    bool m_restarting;

    float m_startTime;

    public MeshRenderer Renderer { get; private set; } = null!;

    public static WaterFloatRing Create(SceneObject parent, Material material)
    {
        var renderer = ArenaSpace.AddSurface(parent, "WaterFloatRing", material);
        renderer.SortingOrder = WaterWake.FoamSortingOrder;
        var ring = renderer.Owner.Add<WaterFloatRing>();
        ring.Renderer = renderer;
        return ring;
    }

    public override void OnDestroy() => Renderer.Mesh!.Destroy();

    /// <param name="position">In the world.</param>
    /// <param name="yaw">In degrees.</param>
    /// <param name="size">Of the inner edge, along x and z.</param>
    /// <param name="round">An ellipse, or else a rectangle with round corners.</param>
    /// <param name="width">From the inner edge to the outer one.</param>
    public void Sync(Vector3 position, float yaw, Vector2 size, bool round, float width)
    {
        bool isBuilt = m_built is { } built && Vector2.DistanceSquared(built.Size, size) < 1e-10f
            && built.Round == round && Mathx.Approximately(built.Width, width);
        if (!isBuilt) Build(size, round, width);
        Owner.SetPlace(position, Angles.FromEuler(0, yaw, 0));
    }

    public void Restart()
    {
        (m_startTime, m_restarting) = (Time.SinceScene, true);
        Apply();
    }

    public void SetFade(float fade)
    {
        fade = Math.Clamp(fade, 0, 1);
        bool endsRestart = m_restarting && RingsSpreadOut();
        if (Mathx.Approximately(fade, m_fade) && !endsRestart) return;
        m_fade = fade;
        m_restarting &= !endsRestart;
        Apply();
    }

    bool RingsSpreadOut()
    {
        if (Renderer.Material == null) return true;
        float speed = Renderer.Material.Values.GetFloat(s_speed);
        return speed <= 0 || speed * (Time.SinceScene - m_startTime) >= Renderer.Material.Values.GetFloat(s_count) + 0.5f;
    }

    void Apply()
    {
        Renderer.Overrides.Clear();
        if (Renderer.Material == null || (m_fade >= 1 && !m_restarting)) return;
        Renderer.Overrides.Set(s_opacity, Renderer.Material.Values.GetFloat(s_opacity) * m_fade);
        if (m_restarting) Renderer.Overrides.Set(s_startTime, m_startTime);
    }

    void Build(Vector2 size, bool round, float width)
    {
        m_built = (size, round, width);
        var half = Vector2.Max(new Vector2(0.05f), size / 2);
        int segments = round ? EllipseSegments : RectangleSegments, count = 2 * (segments + 1);
        Span<Vector3> vertices = stackalloc Vector3[count];
        Span<Vector2> uvs = stackalloc Vector2[count];
        Span<int> indices = stackalloc int[6 * segments];
        for (int i = 0; i <= segments; i++)
        {
            var (inner, outward) = round ? OnEllipse(i % segments, half) : OnRectangle(i % segments, half);
            var outer = inner + outward * width;
            int e = 2 * i;
            (vertices[e], vertices[e + 1]) = (new Vector3(inner.X, 0, inner.Y), new Vector3(outer.X, 0, outer.Y));
            (uvs[e], uvs[e + 1]) = (new Vector2((float)i / segments, 0), new Vector2((float)i / segments, 1));
            if (i < segments) ((ReadOnlySpan<int>)[e, e + 2, e + 1, e + 2, e + 3, e + 1]).CopyTo(indices[(6 * i)..]);
        }

        var mesh = Renderer.Mesh!;
        mesh.Positions.Set(vertices);
        mesh.Uv.Set(uvs);
        mesh.SetIndices(indices);
        mesh.RecalculateNormals();
        mesh.RecalculateBounds();
    }

    static (Vector2 Inner, Vector2 Outward) OnEllipse(int index, Vector2 half)
    {
        var direction = Direction((float)index / EllipseSegments);
        return (direction * half, Vector2.Normalize(direction / half));
    }

    static (Vector2 Inner, Vector2 Outward) OnRectangle(int index, Vector2 half)
    {
        var (corner, step) = Math.DivRem(index, SegmentsPerCorner + 1);
        float radius = MathF.Min(CornerRadius, MathF.Min(half.X, half.Y));
        var direction = Direction((corner + (float)step / SegmentsPerCorner) / 4);
        var side = new Vector2(corner is 0 or 3 ? 1 : -1, corner < 2 ? 1 : -1);
        return (side * (half - new Vector2(radius)) + radius * direction, direction);
    }

    static Vector2 Direction(float turns) => new(MathF.Cos(turns * MathF.Tau), MathF.Sin(turns * MathF.Tau));
}
