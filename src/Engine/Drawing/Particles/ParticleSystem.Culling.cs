namespace Engine.Drawing;

/// <summary>Culling: systems that pause while no camera sees them.</summary>
public sealed partial class ParticleSystem
{
    /// <summary>Bounds the work of the frame in which a system is seen again.</summary>
    const float MostCatchUpSeconds = 10;

    int m_lastFrameInView;
    float m_missedSeconds;

    /// <summary>A canvas shows it, wherever the cameras look.</summary>
    internal bool IsOnCanvas { get; set; }

    static bool IsCulled(ParticleEffect effect) =>
        effect.Culling != ParticleCulling.AlwaysSimulate && (effect.Culling != ParticleCulling.Automatic || effect.Loop);

    void CheckView(in DrawContext context, ParticleEffect effect)
    {
        if (IsCulled(effect) && context.Sees(Bounds.Union(Owner.Position))) m_lastFrameInView = CameraLoop.Frame;
    }

    /// <summary>Makes up for the time that was missed, if the system is seen again.</summary>
    bool WaitsUnseen(ParticleEffect effect, float seconds)
    {
        if (!IsCulled(effect) || IsOnCanvas) return false;
        if (CameraLoop.Frame - m_lastFrameInView > 1)
        {
            if (effect.Culling == ParticleCulling.PauseAndCatchUp) m_missedSeconds += seconds;
            m_lastPlace = Owner.Position;
            return true;
        }

        float missed = MathF.Min(m_missedSeconds, MostCatchUpSeconds);
        m_missedSeconds = 0;
        Simulate(missed, withChildren: false);
        return !IsPlaying;
    }
}
