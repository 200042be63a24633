using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>The rocket that waits on its launcher, with a burning fuse.</summary>
public sealed partial class CannonVariants
{
    /// <summary>Looked up below the piercing cannon if not set.</summary>
    [Authored] SceneObject? m_piercingRocket;

    /// <summary>In the rocket's own space: where the fired one starts.</summary>
    [Authored] Vector3 m_piercingRocketCentre = new(0, 1.7688f, -4.6611f);

    [Authored] SceneObject? m_piercingRocketSpark;

    readonly List<ParticleSystem> m_sparks = [];

    public bool TryGetPiercingRocketCentre(out Vector3 worldPos)
    {
        worldPos = m_piercingRocket != null ? m_piercingRocket.ToWorld(m_piercingRocketCentre) : default;
        return m_piercingRocket != null;
    }

    /// <summary>Degrees by which the launcher points above its aim.</summary>
    public void SetPiercingPitchLift(float degrees)
    {
        var aim = m_piercingCannon != null ? m_piercingCannon.GetBelow<RocketLauncherAim>(includeInactive: true) : null;
        if (aim != null) aim.PitchLift = degrees;
    }

    public void SetPiercingRocketVisible(bool visible)
    {
        SetRocketActive(visible);
        SyncSpark();
    }

    void FindRocket()
    {
        if (m_piercingCannon == null) return;
        if (m_piercingRocket == null) m_piercingRocket = m_piercingCannon.FindBelow(PiercingRocketName);
        if (m_piercingRocketSpark == null) m_piercingRocketSpark = m_piercingCannon.FindBelow(PiercingRocketSparkName);
        if (m_piercingRocketSpark != null) m_piercingRocketSpark.GetAllBelow(m_sparks, includeInactive: true);
    }

    void SetRocketActive(bool active)
    {
        if (m_piercingRocket != null && m_piercingRocket.ActiveSelf != active) m_piercingRocket.SetActive(active);
    }

    void SyncSpark()
    {
        if (m_piercingRocketSpark == null) return;
        bool burns = m_piercingRocket != null && m_piercingRocket.ActiveSelf && m_piercingRocketSpark.IsActive;
        foreach (var spark in m_sparks)
        {
            if (!burns) spark.Stop(withChildren: false, clear: true);
            else if (!spark.IsPlaying) spark.Play(withChildren: false);
        }
    }
}
