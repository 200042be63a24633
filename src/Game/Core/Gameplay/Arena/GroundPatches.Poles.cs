/*
 * Keeps a list of patches for each table: first the pole's own, then one per leg if the pole turns
 * out to be a frame. SyncPatches drops the lists of tables that are gone or inactive and hands the
 * others to SyncPatch, which creates the first patch, measures the pole once and places what is
 * visible. MeasurePole must run before AddLegs, since it decides whether there are legs to look
 * for.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>The patches of the tables' poles: one for a pole, or one for each leg of a frame.</summary>
public sealed partial class GroundPatches
{
    /// <summary>Larger meshes are not treated as poles.</summary>
    const float MaxPoleMeshHalfWidth = 4, MaxPoleMeshHeight = 6;

    /// <summary>A wider one is a frame of legs.</summary>
    const float MaxPoleHalfWidth = 1.5f;

    /// <summary>Above the floor; legs are looked for here.</summary>
    const float FootHeight = 0.05f;

    /// <summary>A mesh with no more vertices is a flat quad: a painted shadow.</summary>
    const int BlobQuadMaxVertices = 4;

    /// <summary>By the radius of a leg.</summary>
    [Authored] float m_legScale = 2.4f;

    readonly Dictionary<Table, List<Patch>> m_patches = [];
    readonly MeshSection m_section = new();
    readonly List<MeshSection.Foot> m_feet = [];
    readonly List<Table> m_dead = [];
    readonly List<Renderer> m_renderers = [];

    void SyncPatches(Camera camera)
    {
        // A dictionary key can't be a null reference, so the null check is there for destroyed
        // tables. They are collected first and removed after the loop, not while the dictionary is
        // being read.
        foreach (var (table, patches) in m_patches)
        {
            if (table != null && table.IsActiveAndEnabled) continue;
            foreach (var patch in patches) patch.Destroy();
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
        if (!m_patches.TryGetValue(table, out var patches)) m_patches[table] = patches = [AddPatch(table, pole.Position)];
        // MeasurePole leaves out inactive renderers, so measuring waits until the pole is active.
        // Measured then keeps it from being repeated, and the legs from being added twice.
        if (pole.IsActive && !patches[0].Measured)
        {
            MeasurePole(patches[0], pole);
            if (patches[0].IsFrame) AddLegs(patches, table, pole);
        }

        foreach (var patch in patches) SyncPatch(patch, pole, camera);
    }

    Patch AddPatch(Table table, Vector3 position)
    {
        var sprite = PickSprite(position, m_patch!, m_patchVariants);
        return BuildPatch(sprite, table.Owner.Name, position, PoleSortingOrder, hasDepth: true);
    }

    void AddLegs(List<Patch> patches, Table table, SceneObject pole)
    {
        m_section.FindFeet(pole.GetAllBelow<MeshRenderer>(), pole, m_floorHeight + FootHeight, m_feet);
        foreach (var (center, radius) in m_feet)
        {
            // The centre is local to the pole, so the leg's patch follows when the pole moves. A
            // radius of 0.1 gives a scale of 0.24 with the default m_legScale.
            var leg = AddPatch(table, pole.ToWorld(center));
            (leg.Measured, leg.LocalFoot, leg.PoleHalfWidth, leg.FootY) = (true, center, radius, m_floorHeight);
            leg.Scale = m_legScale * radius;
            patches.Add(leg);
        }
    }

    void SyncPatch(Patch patch, SceneObject pole, Camera camera)
    {
        // A frame's first patch stays hidden because its legs have their own. Legs are given no
        // blob, so their depth renderer stays off.
        patch.Renderer.Enabled = pole.IsActive && !patch.IsFrame;
        if (patch.DepthRenderer != null)
            patch.DepthRenderer.Enabled = pole.IsActive && patch.Blob != null && patch.Blob.IsActiveAndEnabled;
        if (!patch.Renderer.Enabled) return;
        var foot = pole.ToWorld(patch.LocalFoot) with { Y = patch.FootY };
        if (patch.IsPlaced(foot, camera)) return;
        // With the fallback width and the default margin this is 0.5 + 0.15 = 0.65. Place and
        // PushMaterial must get the same value, so that the material knows where the patch really
        // stands.
        float reach = patch.PoleHalfWidth + m_depthMargin;
        var scale = new Vector2(m_scale * patch.Scale * MathF.Abs(pole.LossyScale.X));
        Place(patch, m_anchorOffset + foot, reach, scale, camera, 1);
        // The axis is taken without m_anchorOffset, which shifts the picture but not the pole.
        PushMaterial(patch, new Vector2(foot.X, foot.Z), patch.PoleHalfWidth, reach, 1);
    }

    void MeasurePole(Patch patch, SceneObject pole)
    {
        patch.Measured = true;
        (patch.PoleHalfWidth, patch.FootY) = (0, float.PositiveInfinity);
        // The list is reused and still holds the renderers of the pole measured before.
        m_renderers.Clear();
        pole.GetAllBelow(m_renderers, includeInactive: true);
        foreach (var renderer in m_renderers)
        {
            var mesh = renderer is MeshRenderer body ? body.Mesh : null;
            // Tested before the activity check, so a hidden shadow is found too. Its size never
            // counts towards the pole.
            if (mesh != null && mesh.Positions.Count <= BlobQuadMaxVertices)
            {
                if (patch.Blob == null) patch.Blob = (MeshRenderer)renderer;
                continue;
            }

            if (!renderer.Owner.IsActive) continue;
            float radius = mesh != null
                ? RadiusOf(mesh, renderer.Owner, pole.Position)
                : RadiusOf(renderer.Bounds, pole.Position);
            // Comes before the size limit on purpose: a mesh of radius 5 marks a frame but is then
            // left out of the measurements, while one of radius 2 marks a frame and is measured.
            patch.IsFrame |= radius > MaxPoleHalfWidth;
            if (radius > MaxPoleMeshHalfWidth || renderer.Bounds.Size.Y > MaxPoleMeshHeight) continue;
            patch.PoleHalfWidth = MathF.Max(patch.PoleHalfWidth, radius);
            patch.FootY = MathF.Min(patch.FootY, renderer.Bounds.Min.Y);
        }

        // FootY is still infinite if no renderer was measured.
        if (float.IsPositiveInfinity(patch.FootY)) (patch.PoleHalfWidth, patch.FootY) = (m_fallbackPoleHalfWidth, m_floorHeight);
    }

    /// <summary>The mesh's horizontal radius around the pole's axis.</summary>
    static float RadiusOf(Mesh mesh, SceneObject place, Vector3 pole)
    {
        // Centre plus extent reaches the far side of the box: 0.1 and 0.2 at a scale of 2 give
        // 0.6. If the part stands 0.5 from the axis, its radius is 1.1.
        var reach = (Vector3.Abs(mesh.Bounds.Center) + mesh.Bounds.Extents) * Vector3.Abs(place.LossyScale);
        var offset = place.Position - pole;
        return MathF.Max(reach.X, reach.Z) + MathF.Sqrt(offset.X * offset.X + offset.Z * offset.Z);
    }

    static float RadiusOf(in Bounds bounds, Vector3 pole)
    {
        // The farther side counts: a box from -0.2 to 0.6 around the pole has a radius of 0.6.
        var reach = Vector3.Max(Vector3.Abs(bounds.Min - pole), Vector3.Abs(bounds.Max - pole));
        return MathF.Max(reach.X, reach.Z);
    }
}
