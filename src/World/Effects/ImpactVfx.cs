using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Adapts an effect to the strength of the impact that caused it. Goes on the effect's root.</summary>
public abstract class ImpactVfx : Component
{
    static readonly List<ImpactVfx> s_impacts = [];
    static readonly List<ParticleSystem> s_systems = [];

    /// <summary>
    /// The impact speeds of the weakest and the strongest effect. A toy that falls from a table lands at 10 to 15, a ball arrives
    /// at 70 or more.
    /// </summary>
    [Authored] Vector2 m_impactSpeedRange = new(8, 40);

    /// <param name="effect">A fresh copy of a template: only it is changed.</param>
    /// <param name="impactSpeed">Negative if there was no impact: then the effect stays as it is.</param>
    public static void Apply(SceneObject? effect, float impactSpeed)
    {
        if (impactSpeed < 0 || effect == null) return;
        s_impacts.Clear();
        effect.GetAll(s_impacts);
        if (s_impacts.Count == 0) return;
        s_systems.Clear();
        effect.GetAllBelow(s_systems, includeInactive: true);
        foreach (var impact in s_impacts) impact.OnImpact(impact.StrengthOf(impactSpeed), s_systems);
    }

    /// <param name="strength">From 0 to 1.</param>
    /// <param name="systems">All particle systems of the effect.</param>
    protected abstract void OnImpact(float strength, List<ParticleSystem> systems);

    protected static float Factor(Vector2 range, float strength) => float.Lerp(range.X, range.Y, Math.Clamp(strength, 0, 1));

    float StrengthOf(float speed)
    {
        float span = m_impactSpeedRange.Y - m_impactSpeedRange.X;
        return span == 0 ? 0 : Math.Clamp((speed - m_impactSpeedRange.X) / span, 0, 1);
    }
}
