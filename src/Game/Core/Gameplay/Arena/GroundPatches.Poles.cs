using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>The patches of the tables' poles.</summary>
public sealed partial class GroundPatches
{
    /// <summary>Larger meshes are not treated as poles.</summary>
    const float MaxPoleMeshHalfWidth = 4, MaxPoleMeshHeight = 6;

    /// <summary>A wider one is a frame of legs, which are too thin to need a patch.</summary>
    const float MaxPoleHalfWidth = 1.5f;

    /// <summary>A mesh with no more vertices is a flat quad: a painted shadow.</summary>
    const int BlobQuadMaxVertices = 4;

    readonly Dictionary<Table, Patch> m_patches = [];
    readonly List<Table> m_dead = [];
    readonly List<Renderer> m_renderers = [];

    void SyncPatches(Camera camera)
    {
        foreach (var (table, patch) in m_patches)
        {
            if (table != null && table.IsActiveAndEnabled) continue;
            patch.Destroy();
            m_dead.Add(table!);
        }

        foreach (var table in m_dead) m_patches.Remove(table);
        m_dead.Clear();
        for (int i = 0; i < Platform.Alive.Count; i++)
        {
            if (Platform.Alive[i] is Table table && table.IsActiveAndEnabled && table.PoleRoot != null)
                SyncPatch(table, table.PoleRoot, camera);
        }
    }

    void SyncPatch(Table table, SceneObject pole, Camera camera)
    {
        var position = pole.Position;
        if (!m_patches.TryGetValue(table, out var patch))
        {
            var sprite = PickSprite(position, m_patch!, m_patchVariants);
            m_patches[table] = patch = BuildPatch(sprite, table.Owner.Name, position, PoleSortingOrder, hasDepth: true);
        }

        if (pole.IsActive && !patch.Measured) MeasurePole(patch, pole);
        patch.Renderer.Enabled = pole.IsActive && !patch.IsFrame;
        if (patch.DepthRenderer != null)
            patch.DepthRenderer.Enabled = pole.IsActive && patch.Blob != null && patch.Blob.IsActiveAndEnabled;
        if (!pole.IsActive) return;
        float reach = patch.PoleHalfWidth + m_depthMargin;
        var scale = new Vector2(m_scale * MathF.Abs(pole.LossyScale.X));
        Place(patch, m_anchorOffset + position with { Y = patch.FootY }, reach, scale, camera, 1);
        PushMaterial(patch, new Vector2(position.X, position.Z), patch.PoleHalfWidth, reach, 1);
    }

    void MeasurePole(Patch patch, SceneObject pole)
    {
        patch.Measured = true;
        (patch.PoleHalfWidth, patch.FootY) = (0, float.PositiveInfinity);
        m_renderers.Clear();
        pole.GetAllBelow(m_renderers, includeInactive: true);
        foreach (var renderer in m_renderers)
        {
            var mesh = renderer is MeshRenderer body ? body.Mesh : null;
            if (mesh != null && mesh.Positions.Count <= BlobQuadMaxVertices)
            {
                if (patch.Blob == null) patch.Blob = (MeshRenderer)renderer;
                continue;
            }

            if (!renderer.Owner.IsActive) continue;
            float radius = mesh != null
                ? RadiusOf(mesh, renderer.Owner, pole.Position)
                : RadiusOf(renderer.Bounds, pole.Position);
            patch.IsFrame |= radius > MaxPoleHalfWidth;
            if (radius > MaxPoleMeshHalfWidth || renderer.Bounds.Size.Y > MaxPoleMeshHeight) continue;
            patch.PoleHalfWidth = MathF.Max(patch.PoleHalfWidth, radius);
            patch.FootY = MathF.Min(patch.FootY, renderer.Bounds.Min.Y);
        }

        if (float.IsPositiveInfinity(patch.FootY)) (patch.PoleHalfWidth, patch.FootY) = (m_fallbackPoleHalfWidth, m_floorHeight);
    }

    /// <summary>The mesh's horizontal radius around the pole's axis.</summary>
    static float RadiusOf(Mesh mesh, SceneObject place, Vector3 pole)
    {
        var reach = (Vector3.Abs(mesh.Bounds.Center) + mesh.Bounds.Extents) * Vector3.Abs(place.LossyScale);
        var offset = place.Position - pole;
        return MathF.Max(reach.X, reach.Z) + MathF.Sqrt(offset.X * offset.X + offset.Z * offset.Z);
    }

    static float RadiusOf(in Bounds bounds, Vector3 pole)
    {
        var reach = Vector3.Max(Vector3.Abs(bounds.Min - pole), Vector3.Abs(bounds.Max - pole));
        return MathF.Max(reach.X, reach.Z);
    }
}
