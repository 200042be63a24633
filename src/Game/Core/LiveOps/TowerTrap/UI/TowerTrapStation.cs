using System.Numerics;
using Engine.Animation;
using Engine.Drawing;

namespace Core.LiveOps.TowerTrap;

/// <summary>A ledge of the tower. Its spots are part of what its animations move, so whoever stands there rides along.</summary>
public sealed class TowerTrapStation : Component
{
    [Authored] SceneObject m_visuals = null!, m_spots = null!;
    [Authored] Animator? m_animator;
    [Authored] ParticleSystem? m_dust;
    [Authored] List<SceneObject> m_hideWhenReached = [];

    /// <summary>Seconds for which a breaking ledge still holds its avatars.</summary>
    [Authored] public float LetGoAfter { get; private set; } = 0.2f;

    public int SpotCount => m_spots.ChildCount;

    public SceneObject Spot(int index) => m_spots.Child(index);

    /// <summary>Spots that stand lower are drawn in front.</summary>
    public int DepthRank(int index) =>
        Enumerable.Range(0, SpotCount).OrderByDescending(spot => Spot(spot).LocalPosition.Y).ToList().IndexOf(index);

    public void SetMirrored(bool isMirrored) => m_visuals.LocalScale = new Vector3(isMirrored ? -1 : 1, 1, 1);

    public void SetReached(bool isReached) => m_hideWhenReached.ForEach(cover => cover.SetActive(!isReached));

    /// <summary>Plays "shake" or "break", with crumbs of sand.</summary>
    public void Trigger(string name)
    {
        if (m_animator != null) m_animator.SetTrigger(name);
        if (m_dust != null) m_dust.Play();
    }
}
