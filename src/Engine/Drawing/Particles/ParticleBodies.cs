using System.Numerics;

namespace Engine.Drawing;

/// <summary>Draws particles that are meshes, all of one mesh in one call.</summary>
sealed class ParticleBodies
{
    /// <summary>Instance values that move a set of texture coordinates onto the picture of the moment: see unlit.glsl.</summary>
    static readonly ShaderProperty s_tile = new("_Tile"), s_tile2 = new("_Tile2");

    readonly ParticleSystem m_system;
    readonly ParticleBuffer m_particles;
    readonly SceneRenderer.InstanceFiller m_fill;
    ParticleView m_view;

    /// <summary>The one of the look's meshes that is being drawn.</summary>
    int m_drawnMesh;

    public ParticleBodies(ParticleSystem system, ParticleBuffer particles)
    {
        (m_system, m_particles) = (system, particles);
        m_fill = Fill;
    }

    public void Draw(in DrawContext context, in ParticleView view, ParticleLook look)
    {
        context.Quads.Flush();
        m_view = view;
        m_particles.Sort(look.Order, context.Camera, view.ToWorld);
        var picture = look.Sprites.Length > 0 ? look.Sprites[0].Texture : null;
        for (m_drawnMesh = 0; m_drawnMesh < look.MeshCount; m_drawnMesh++)
        {
            var mesh = m_drawnMesh == 0 ? look.Mesh : look.MoreMeshes[m_drawnMesh - 1];
            CameraLoop.Scene.DrawMeshes(m_system, mesh, picture, m_particles.Count, m_fill);
        }
    }

    void Fill(Span<MeshInstance> instances, MaterialShader shader, Material material)
    {
        var look = m_system.Effect!.Look;
        int custom1 = shader.SlotOf(QuadExtras.Custom1Name), custom2 = shader.SlotOf(QuadExtras.Custom2Name);
        int motion = shader.SlotOf(QuadExtras.MotionName), tile = shader.SlotOf(s_tile), tile2 = shader.SlotOf(s_tile2);
        for (int i = 0; i < instances.Length; i++)
        {
            ref readonly var particle = ref m_particles[m_particles.InOrder(i, look.Order)];
            var (size, color) = m_view.SizeAndColor(particle);
            bool isShown = !particle.IsGone && look.MeshOf(particle) == m_drawnMesh;
            instances[i].SetPlace(m_view.PlaceOfBody(particle, isShown ? size * m_view.Scale : default));
            Span<Vector4> values = instances[i].Properties;
            shader.Fill(values, material, m_system.OverridesOrNone);
            values[0] *= color.ToVector4();
            if (tile >= 0) values[tile] = TileOf(look.UvOf(particle, UvChannels.First));
            if (tile2 >= 0) values[tile2] = TileOf(look.UvOf(particle, UvChannels.Second));
            if (custom1 < 0 && custom2 < 0 && motion < 0) continue;
            var extras = m_view.ExtrasOf(particle);
            if (custom1 >= 0) values[custom1] = extras.Custom1;
            if (custom2 >= 0) values[custom2] = extras.Custom2;
            if (motion >= 0) values[motion] = extras.Motion;
        }
    }

    /// <summary>The lower left corner, and the size less 1, so that zeros leave the coordinates as they are.</summary>
    static Vector4 TileOf(Vector4 uv) => new(uv.X, uv.Y, uv.Z - uv.X - 1, uv.W - uv.Y - 1);
}
