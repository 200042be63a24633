/*
 * Fits, plays and stops the particle effects that go with the glow's parts. FitParticles gives a
 * part its own clone of the template and the mesh to emit from; PlayParticles and StopParticles
 * then drive the first m_lit parts, so fitting comes first.
 */
using Engine.Drawing;

namespace Core.Boosters;

/// <summary>The sparkles are siblings of the shell, not children, so that the last ones outlive the glow.</summary>
public sealed partial class ObstacleGlow
{
    public void PlayParticles()
    {
        // Systems already lists the nested ones, so playing children too would start them
        // repeatedly.
        for (int i = 0; i < m_lit; i++) m_parts[i].Systems.ForEach(static system => system.Play(withChildren: false));
    }

    public void StopParticles()
    {
        for (int i = 0; i < m_lit; i++) m_parts[i].StopParticles();
    }

    /// <summary>Sets the mesh of all particle systems that emit from one.</summary>
    internal static void EmitFrom(SceneObject effect, Mesh? mesh)
    {
        foreach (var system in effect.GetAllBelow<ParticleSystem>(includeInactive: true))
        {
            if (system.Effect != null && system.Effect.Shape.Kind == ParticleShapeKind.Mesh) system.OwnEffect().Shape.Mesh = mesh;
        }
    }

    void FitParticles(Part part, MeshRenderer visual, SceneObject? template)
    {
        // The clone is kept while the template stays the same; a null template only removes the
        // old one.
        if (part.Template != template)
        {
            if (part.Particles != null) part.Particles.Destroy();
            part.Template = template;
            part.Particles = template != null ? template.Clone(Owner.Parent) : null;
            part.Systems = part.Particles != null ? part.Particles.GetAllBelow<ParticleSystem>(includeInactive: true) : [];
        }

        if (part.Particles == null) return;
        // Cleared before moving, so that no particles from the previous mesh show up at the new
        // place.
        part.StopParticles(clear: true);
        Place(part.Particles, visual.Owner);
        EmitFrom(part.Particles, visual.Mesh);
    }

    /// <summary>The shell of one mesh, and its sparkles.</summary>
    sealed record Part(MeshRenderer Renderer)
    {
        public SceneObject? Template { get; set; }

        public SceneObject? Particles { get; set; }

        public List<ParticleSystem> Systems { get; set; } = [];

        public void StopParticles(bool clear = false)
        {
            foreach (var system in Systems)
            {
                // The clone lives outside the shell and can be destroyed separately, which leaves
                // dead entries in the list.
                if (system != null) system.Stop(withChildren: false, clear);
            }
        }
    }
}
