using System.Numerics;
using Engine.Logging;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Bends the sprite of the renderer beside it with bones. The sprite becomes a grid, whose vertices follow the bones that were
/// nearest to them in the bind pose.
/// </summary>
public sealed class SpriteSkin : Component
{
    /// <summary>Keeps the weight of a vertex that lies on a bone finite.</summary>
    const float LeastDistanceSquared = 1e-6f;

    /// <summary>For each bone, from the sprite's space into its own.</summary>
    Matrix4x4[] m_bindPoses = [];

    Matrix4x4[] m_poses = [];

    /// <summary>Where the bones lay in the bind pose, in the sprite's space.</summary>
    Vector2[] m_bindPlaces = [];

    Vector3[] m_vertices = [];
    SpriteRenderer? m_renderer;
    bool m_hasWarned;

    /// <summary>Their pose at the creation, or at <see cref="Bind"/>, shows the sprite as it was drawn.</summary>
    [Authored] public SceneObject[] Bones { get; set; } = [];

    /// <summary>Cells of the grid; more make a bend rounder.</summary>
    [Authored] public int Columns { get; set; } = 6;

    /// <inheritdoc cref="Columns"/>
    [Authored] public int Rows { get; set; } = 6;

    public override void OnCreate() => Bind();

    public override void OnEnable()
    {
        m_renderer = Get<SpriteRenderer>();
        if (m_renderer != null) m_renderer.Skin = this;
    }

    public override void OnDisable()
    {
        if (m_renderer != null) m_renderer.Skin = null;
    }

    /// <summary>Takes the present pose of the bones as the bind pose.</summary>
    public void Bind()
    {
        m_bindPoses = Array.ConvertAll(Bones, bone => Owner.LocalToWorld * bone.WorldToLocal);
        m_bindPlaces = Array.ConvertAll(Bones, bone => Owner.ToLocal(bone.Position).AsVector2());
        m_poses = new Matrix4x4[Bones.Length];
    }

    /// <summary>Where a vertex of the grid lies in the picture, from (0, 0) at the lower left to (1, 1).</summary>
    public Vector2 ShareOf(int vertex) => new((float)(vertex % (Columns + 1)) / Columns, (float)(vertex / (Columns + 1)) / Rows);

    /// <summary>The vertices of a cell: lower left, upper left, upper right, lower right.</summary>
    public (int, int, int, int) CornersOf(int cell)
    {
        int lower = cell + cell / Columns, upper = lower + Columns + 1;
        return (lower, upper, upper + 1, lower + 1);
    }

    /// <summary>The grid in the present pose, row by row in the object's own space; good until the next call.</summary>
    /// <returns>Empty if the sprite can't be bent.</returns>
    internal ReadOnlySpan<Vector3> Deform(Sprite sprite)
    {
        if (Columns < 1 || Rows < 1 || !TryReadPoses()) return [];
        int count = (Columns + 1) * (Rows + 1);
        if (m_vertices.Length != count) m_vertices = new Vector3[count];
        for (int i = 0; i < count; i++) m_vertices[i] = Blend((ShareOf(i) - sprite.Pivot) * sprite.Size);
        return m_vertices;
    }

    bool TryReadPoses()
    {
        if (Bones.Length == 0 || Bones.Length != m_poses.Length) return false;
        var toSprite = Owner.WorldToLocal;
        for (int i = 0; i < Bones.Length; i++)
        {
            if (Bones[i] == null)
            {
                if (!m_hasWarned)
                    EngineLog.Warning($"[SpriteSkin] {Owner.Name}: bone {i} is gone, drawing the undeformed sprite.", this);
                m_hasWarned = true;
                return false;
            }

            m_poses[i] = m_bindPoses[i] * Bones[i].LocalToWorld * toSprite;
        }

        return true;
    }

    /// <summary>A bone's weight falls with the fourth power of its distance, so that far ones hardly pull.</summary>
    Vector3 Blend(Vector2 rest)
    {
        var (sum, total) = (Vector3.Zero, 0f);
        for (int i = 0; i < m_poses.Length; i++)
        {
            float squared = MathF.Max(Vector2.DistanceSquared(rest, m_bindPlaces[i]), LeastDistanceSquared);
            float weight = 1 / (squared * squared);
            sum += weight * Vector3.Transform(new Vector3(rest, 0), m_poses[i]);
            total += weight;
        }

        return sum / total;
    }
}
