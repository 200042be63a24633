using System.Numerics;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The trail of foam behind a hull: it widens as the hull goes on, and fades with age and towards its tail.</summary>
[ExecutionOrder(ArenaSpace.WakeOrder)]
public sealed class WaterWake : Component
{
    /// <summary>Foam is drawn before all other transparent objects.</summary>
    public const int FoamSortingOrder = -90;

    const int MaxPoints = 160;
    const float MinTravelSpeed = 0.2f;

    static readonly int[] s_indices = [.. Enumerable.Range(0, MaxPoints).SelectMany(static row =>
        new[] { 0, 1, 3, 1, 4, 3, 1, 2, 4, 2, 5, 4 }.Select(corner => 3 * row + corner))];

    /// <summary>The newest first.</summary>
    readonly List<Point> m_points = new(MaxPoints + 1);

    Mesh m_mesh = null!;
    Shape m_shape = new(1, 0, 1, 4, 1.5f, 0, 2.5f);

    /// <summary>How far the hull has gone forward.</summary>
    float m_growth;

    Vector3? m_lastCentre, m_direction;

    /// <summary>The bow, while it is ahead of the newest point.</summary>
    Vector3? m_head;

    bool m_released;

    public static WaterWake Create(SceneObject parent, Material material)
    {
        var renderer = ArenaSpace.AddSurface(parent, "WaterWake", material);
        renderer.SortingOrder = FoamSortingOrder;
        var wake = renderer.Owner.Add<WaterWake>();
        wake.m_mesh = renderer.Mesh!;
        return wake;
    }

    public override void OnLateUpdate()
    {
        while (m_points.Count > 0 && Time.Now - m_points[^1].Born >= m_shape.Lifetime) m_points.RemoveAt(m_points.Count - 1);
        if (m_points.Count == 0)
        {
            m_direction = null;
            if (m_released) Owner.Destroy();
        }

        ArenaSpace.AlignToWorld(Owner);
        bool showsHead = m_points.Count > 0 && m_head is { } head && Vector3.Distance(head, m_points[0].Position) > 0.01f;
        if (showsHead) m_points.Insert(0, new Point(m_head!.Value, Time.Now, m_growth));
        if (m_points.Count >= 2) Rebuild();
        else if (m_mesh.Positions.Count > 0) m_mesh.Clear();
        if (showsHead) m_points.RemoveAt(0);
    }

    public override void OnDestroy() => m_mesh.Destroy();

    /// <summary>Call each frame with the hull's centre, at the height of the foam.</summary>
    public void Track(Vector3 centre, in Shape shape)
    {
        var move = (centre - (m_lastCentre ?? centre)) with { Y = 0 };
        (m_lastCentre, m_head) = (centre, null);
        if (m_direction == null && (Time.Delta <= 0 || move.Length() <= MinTravelSpeed * Time.Delta)) return;
        var direction = m_direction ??= Vector3.Normalize(move);
        var bow = MathF.Max(0, shape.BowOffset) * direction;
        if (m_points.Count == 0 && shape.BowOffset > 0.001f) m_points.Add(new Point(centre - bow, Time.Now, m_growth));
        (m_shape, m_released) = (shape.Clamped(), false);

        var head = centre + bow;
        if (m_points.Count > 0 && Vector3.Dot(head - m_points[0].Position, direction) <= 0) return;
        m_head = head;
        m_growth += MathF.Max(0, Vector3.Dot(move, direction));
        if (m_points.Count > 0 && Vector3.Distance(head, m_points[0].Position) < shape.Spacing) return;
        m_points.Insert(0, new Point(head, Time.Now, m_growth));
        if (m_points.Count > MaxPoints) m_points.RemoveAt(MaxPoints);
        if (m_points.Count >= 2) m_direction = ArenaSpace.Flatten(head - m_points[1].Position, direction);
    }

    /// <summary>The hull is gone: the wake fades and then removes itself.</summary>
    public void Release() => (m_head, m_released) = (null, true);

    /// <summary>
    /// Three vertices per point. Uv holds the distance along the trail, and 1 at its edges; Uv2 holds the fade.
    /// </summary>
    void Rebuild()
    {
        int rows = m_points.Count;
        Span<Vector3> vertices = stackalloc Vector3[3 * rows];
        Span<Vector2> uvs = stackalloc Vector2[3 * rows], fades = stackalloc Vector2[3 * rows];
        float total = 0, along = 0;
        for (int i = 1; i < rows; i++) total += Vector3.Distance(m_points[i].Position, m_points[i - 1].Position);
        var side = Vector3.UnitZ;
        for (int i = 0; i < rows; i++)
        {
            var (point, previous) = (m_points[i], m_points[Math.Max(0, i - 1)].Position);
            var way = previous - m_points[Math.Min(rows - 1, i + 1)].Position;
            side = ArenaSpace.Flatten(new Vector3(-way.Z, 0, way.X), side);
            along += Vector3.Distance(point.Position, previous);
            float half = m_shape.WidthAfter(m_growth - point.GrownAt) / 2;
            float age = Math.Clamp((float)(Time.Now - point.Born) / m_shape.Lifetime, 0, 1);
            float feather = m_shape.TailFeather > 0 ? 1 - Math.Clamp((total - along) / m_shape.TailFeather, 0, 1) : 0;
            for (int edge = -1; edge <= 1; edge++)
            {
                int index = 3 * i + edge + 1;
                vertices[index] = point.Position + side * half * edge;
                (uvs[index], fades[index]) = (new Vector2(along, Math.Abs(edge)), new Vector2(MathF.Max(feather, age), 0));
            }
        }

        m_mesh.Positions.Set(vertices);
        m_mesh.Uv.Set(uvs);
        m_mesh.Uv2.Set(fades);
        m_mesh.SetIndices(s_indices.AsSpan(0, 12 * (rows - 1)));
        m_mesh.RecalculateBounds();
    }

    /// <param name="Width">At the bow.</param>
    /// <param name="BowOffset">From the hull's middle to the head of the wake.</param>
    /// <param name="Spread">Width gained for each unit that the hull goes on.</param>
    /// <param name="SpreadLength">The distance after which the wake stops widening; 0 for no limit.</param>
    /// <param name="Lifetime">Seconds.</param>
    /// <param name="Spacing">Between two points.</param>
    /// <param name="TailFeather">The length over which the tail fades.</param>
    public readonly record struct Shape(
        float Width, float BowOffset, float Spread, float SpreadLength, float Lifetime, float Spacing, float TailFeather)
    {
        public Shape Clamped() => this with
        {
            Width = MathF.Max(0.01f, Width),
            Spread = MathF.Max(0, Spread),
            Lifetime = MathF.Max(0.05f, Lifetime),
        };

        public float WidthAfter(float way) =>
            Width + Spread * (SpreadLength > 0 ? SpreadLength * ArenaSpace.Eased(way, SpreadLength) : way);
    }

    readonly record struct Point(Vector3 Position, double Born, float GrownAt);
}
