/*
 * Draws particles as instances of the look's meshes. DrawBodies stores the view axes and, for one
 * mesh after another, its index in m_drawnMesh, then asks the scene for m_count instances.
 * FillInstances is the callback that fills them; it gets neither value as an argument, so both
 * must be set before the call, as must the distance order if the look needs one. PlaceOfBody
 * builds the matrix of each instance.
 */
using System.Numerics;

namespace Engine.Drawing;

/// <summary>Particles that are meshes.</summary>
public sealed partial class ParticleSystem
{
    /// <summary>Instance values that move a set of texture coordinates onto the picture of the moment: see unlit.glsl.</summary>
    static readonly ShaderProperty s_tile = new("_Tile"), s_tile2 = new("_Tile2");

    static Axes s_viewOfBodies;

    /// <summary>
    /// Kept so that drawing doesn't create a new delegate for each mesh and frame.
    /// </summary>
    SceneRenderer.InstanceFiller? m_fillInstances;

    /// <summary>The one of the look's meshes that is being drawn.</summary>
    int m_drawnMesh;

    void DrawBodies(in DrawContext context, ParticleLook look)
    {
        context.Quads.EndBatch();
        s_viewOfBodies = AxesOf(context.Camera.Owner, look.AllowRoll);
        if (look.Order >= ParticleOrder.FarthestFirst) SortByDistance(context.Camera, PlaceOfSpace(out _));
        var picture = look.Sprites.Length > 0 ? look.Sprites[0].Texture : null;
        // Each mesh gets m_count instances: 100 particles and 3 meshes make 300, of which at most
        // 100 have a size.
        for (m_drawnMesh = 0; m_drawnMesh < look.MeshCount; m_drawnMesh++)
        {
            var mesh = m_drawnMesh == 0 ? look.Mesh : look.MoreMeshes[m_drawnMesh - 1];
            CameraLoop.Scene.DrawMeshes(this, mesh, picture, m_count, m_fillInstances ??= FillInstances);
        }
    }

    void FillInstances(Span<MeshInstance> instances, MaterialShader shader, Material material)
    {
        var (effect, look) = (m_effect!, m_effect!.Look);
        var place = PlaceOfSpace(out float scale);
        int custom1 = shader.SlotOf(QuadExtras.Custom1Name), custom2 = shader.SlotOf(QuadExtras.Custom2Name);
        int motion = shader.SlotOf(QuadExtras.MotionName), tile = shader.SlotOf(s_tile), tile2 = shader.SlotOf(s_tile2);
        for (int i = 0; i < instances.Length; i++)
        {
            ref readonly var particle = ref m_particles[InOrder(i, look.Order)];
            var (size, color) = SizeAndColor(particle, effect);
            // A particle that is gone or has picked another mesh keeps its instance, but size zero
            // collapses it to a point.
            bool isShown = !particle.IsGone && look.PickMesh(particle.Vary(VaryMesh)) == m_drawnMesh;
            instances[i].SetPlace(PlaceOfBody(particle, effect, isShown ? size * scale : default, place));
            Span<Vector4> values = instances[i].Properties;
            // Has to come first, as the lines below multiply or replace what it writes.
            shader.Fill(values, material, OverridesOrNone);
            values[0] *= color.ToVector4();
            if (tile >= 0) values[tile] = TileOf(UvOf(particle, look, UvChannels.First));
            if (tile2 >= 0) values[tile2] = TileOf(UvOf(particle, look, UvChannels.Second));
            if (custom1 < 0 && custom2 < 0 && motion < 0) continue;
            var extras = ExtrasOf(particle, effect);
            if (custom1 >= 0) values[custom1] = extras.Custom1;
            if (custom2 >= 0) values[custom2] = extras.Custom2;
            if (motion >= 0) values[motion] = extras.Motion;
        }
    }

    Matrix4x4 PlaceOfBody(in Particle particle, ParticleEffect effect, Vector3 size, in Matrix4x4 place)
    {
        var look = effect.Look;
        // A negative size mirrors the mesh along its own axis, before it is turned.
        if (Is(particle, VaryFlipX, look.Flipped.X)) size.X = -size.X;
        if (Is(particle, VaryFlipY, look.Flipped.Y)) size.Y = -size.Y;
        if (Is(particle, VaryFlipZ, look.DepthFlipped)) size.Z = -size.Z;
        var matrix = Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(TurnOf(particle, effect, place, s_viewOfBodies));
        // The offset passes through the scaled matrix, so it counts in particle sizes: 0.5 at size
        // 4 shifts by 2, and a flip reverses it.
        matrix.Translation = Vector3.Transform(particle.Position, place)
            + Vector3.TransformNormal(new Vector3(look.Offset, look.DepthOffset), matrix);
        return matrix;
    }

    /// <summary>The lower left corner, and the size less 1, so that zeros leave the coordinates as they are.</summary>
    static Vector4 TileOf(Vector4 uv) => new(uv.X, uv.Y, uv.Z - uv.X - 1, uv.W - uv.Y - 1);
}
