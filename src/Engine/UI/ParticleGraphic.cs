using System.Numerics;
using Engine.Drawing;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>
/// Shows the particles of the system beside it on a canvas, in the tree's order among the graphics, also where no camera looks.
/// Sizes and distances are in canvas units if the effect uses local space. Trails and mesh particles need a camera.
/// </summary>
public sealed class ParticleGraphic : Graphic
{
    ParticleSystem? m_system;
    Quad[] m_particles = [];
    int m_shown;
    Matrix4x4? m_canvasPlace;

    public ParticleGraphic() => CatchesTouches = false;

    public override void OnEnable()
    {
        base.OnEnable();
        m_system = Get<ParticleSystem>();
        if (m_system != null) m_system.IsBatched = m_system.IsOnCanvas = true;
    }

    public override void OnDisable()
    {
        base.OnDisable();
        if (m_system != null) m_system.IsBatched = m_system.IsOnCanvas = false;
    }

    /// <summary>The particles move later in the frame, but before they are drawn.</summary>
    public override void OnLateUpdate()
    {
        if (m_system == null) return;
        FollowCanvas(m_system);
        if (m_system.IsPlaying || m_shown > 0) SetDirty();
    }

    protected override void Draw(QuadList quads)
    {
        m_shown = 0;
        var canvas = Canvas;
        if (m_system == null || canvas == null || m_system.ParticleCount == 0) return;
        if (m_particles.Length < m_system.ParticleCount) m_particles = new Quad[m_system.ParticleCount * 2];
        m_shown = m_system.FillForCanvas(m_particles, canvas.Root.Owner, out var texture, out float additive);
        var toLocal = Owner.WorldToLocal;
        foreach (ref readonly var particle in m_particles.AsSpan(0, m_shown))
        {
            var (center, right, up) = (
                Vector3.Transform(particle.Center, toLocal),
                Vector3.TransformNormal(particle.Right, toLocal),
                Vector3.TransformNormal(particle.Up, toLocal));
            var corners = quads.AddLight(texture, additive);
            QuadList.Place(corners, default, particle.Uv, particle.Color);
            (corners[0].Position, corners[1].Position) = (center - right - up, center - right + up);
            (corners[2].Position, corners[3].Position) = (center + right + up, center + right - up);
        }
    }

    /// <summary>A canvas moves in the world when the window changes its size, and would leave a trail behind.</summary>
    void FollowCanvas(ParticleSystem system)
    {
        var before = m_canvasPlace;
        m_canvasPlace = system.ParticleCount > 0 && Canvas != null ? Canvas.Root.Owner.LocalToWorld : null;
        if (before is { } from && m_canvasPlace is { } to && from != to && Matrix4x4.Invert(from, out var back))
            system.Carry(back * to);
    }
}
