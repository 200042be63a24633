/*
 * Builds the water's grid and keeps the backdrop behind its far edge. BuildMesh takes its rows
 * from RowDepths, evenly spaced near the front and growing wider beyond the detailed band.
 * FindBackdrop has to run before PlaceBackdrop, which works from the position and scale stored
 * there, so that repeated calls don't push the picture ever further.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>The grid that shows the water, and the painted backdrop behind its far edge.</summary>
public sealed partial class WaterSurface
{
    Mesh? m_mesh;
    SpriteRenderer? m_backdrop;
    Vector3 m_backdropLocalPosition, m_backdropLocalScale;

    void BuildMesh()
    {
        var depths = RowDepths();
        int columns = Math.Max(1, (int)m_resolution.X);
        var builder = new MeshBuilder();
        foreach (float depth in depths)
        {
            for (int i = 0; i <= columns; i++)
            {
                var uv = new Vector2((float)i / columns, depth / m_size.Y);
                builder.Add(new Vector3((uv.X - 0.5f) * m_size.X, 0, m_nearZ + depth), Vector3.UnitY, uv);
            }
        }

        // Relies on the order above: row after row, each with one vertex more than it has columns.
        builder.Grid(0, columns + 1, depths.Count);
        m_mesh = builder.Build("WaterSurface");
        m_mesh.Bounds = new Bounds(m_mesh.Bounds.Min - Vector3.UnitY, m_mesh.Bounds.Max + Vector3.UnitY); // room for the waves
        if (m_surfaceRenderer != null) m_surfaceRenderer.Mesh = m_mesh;
    }

    List<float> RowDepths()
    {
        int rows = Math.Max(1, (int)m_resolution.Y);
        // A detail depth of zero, or one beyond the water's size, spreads the even rows over
        // everything.
        float band = m_detailDepth > 0 && m_detailDepth < m_size.Y ? m_detailDepth : m_size.Y;
        var depths = Enumerable.Range(0, rows + 1).Select(row => row * band / rows).ToList();
        float step = band / rows, growth = MathF.Max(1, m_farRowGrowth);
        for (float depth = band; m_size.Y - depth > 0.001f; depths.Add(depth))
        {
            step *= growth;
            // Stretches the last row to the edge if less than half of the next row would remain.
            // With a size of 11, a band of 4, a step of 1 and a growth of 2, the further rows lie
            // at 6 and 11.
            bool leavesSliver = m_size.Y - (depth + step) < growth * step / 2;
            depth = leavesSliver ? m_size.Y : depth + step;
        }

        return depths;
    }

    void FindBackdrop()
    {
        if (!m_pushBackdropBehind || Owner.Parent == null) return;
        // Sprites below the water's own object are passed over.
        m_backdrop = Owner.Parent.GetAllBelow<SpriteRenderer>(includeInactive: true).Find(sprite => !sprite.Owner.IsBelow(Owner));
        if (m_backdrop == null) return;
        (m_backdropLocalPosition, m_backdropLocalScale) = (m_backdrop.Owner.LocalPosition, m_backdrop.Owner.LocalScale);
    }

    /// <summary>Moves the backdrop away from the camera and enlarges it alike, so that it looks the same.</summary>
    void PlaceBackdrop()
    {
        var camera = LevelController.Instance != null ? LevelController.Instance.GameplayCamera : null;
        if (m_backdrop == null || m_backdrop.Sprite == null || camera == null) return;
        var (place, sprite, eye) = (m_backdrop.Owner, m_backdrop.Sprite, camera.Owner.Position);
        var authored = Matrix4x4.CreateScale(m_backdropLocalScale) * Matrix4x4.CreateFromQuaternion(place.LocalRotation)
            * Matrix4x4.CreateTranslation(m_backdropLocalPosition) * place.Parent!.LocalToWorld;
        var corner = new Vector3(-sprite.Pivot * sprite.Size, 0);
        float distance = new Bounds(corner, corner + new Vector3(sprite.Size, 0)).Transform(authored).Min.Z - eye.Z;
        // With the eye at z -10, the picture's nearest point at 10 and a goal of 30, the factor is
        // 40 / 20 = 2. It is never below 1, so the backdrop isn't drawn nearer.
        float factor = distance > 0.01f ? MathF.Max(1, (m_nearZ + m_size.Y + m_backdropMargin - eye.Z) / distance) : 1;
        // Moves along the line from the eye by the same factor as the scale, which keeps the
        // apparent size.
        var position = place.Parent.ToLocal(eye + factor * (authored.Translation - eye));
        var scale = factor * m_backdropLocalScale;
        if (Vector3.DistanceSquared(position, place.LocalPosition) > 1e-8f) place.LocalPosition = position;
        if (Vector3.DistanceSquared(scale, place.LocalScale) > 1e-10f) place.LocalScale = scale;
    }
}
