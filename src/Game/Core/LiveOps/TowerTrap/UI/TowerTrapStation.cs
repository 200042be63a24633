using System.Numerics;
using Engine.Animation;
using Engine.Drawing;

namespace Core.LiveOps.TowerTrap;

/// <summary>
/// A ledge of the tower, or its top: the spots where the crowd stands, and the art that shakes and breaks under it.
/// </summary>
public sealed partial class TowerTrapStation : Component
{
    const string ShakeTrigger = "shake", BreakTrigger = "break";

    [Authored] SceneObject m_visuals = null!;

    /// <summary>Holds the spots where players stand, this player's first.</summary>
    [Authored] SceneObject m_spots = null!;
    [Authored] Animator? m_animator;
    [Authored] List<ParticleSystem> m_breakEffects = [];
    [Authored] List<SceneObject> m_hideWhenReached = [];

    /// <summary>Seconds for which a breaking ledge still holds its avatars; with 0, until it gives way.</summary>
    [Authored] public float LetGoAfter { get; private set; }

    /// <summary>The station has played its break, whose end it shows until it is switched off.</summary>
    public bool IsBroken { get; private set; }

    public int SpotCount => m_spots.ChildCount;

    public override void OnDisable()
    {
        IsBroken = false;
        EndSway();
        StopBreakEffects();
    }

    public SceneObject Spot(int index) => m_spots.Child(index);

    /// <summary>Spots that stand lower are drawn in front.</summary>
    public int DepthRank(int index) =>
        Enumerable.Range(0, SpotCount).OrderByDescending(spot => Spot(spot).LocalPosition.Y).ToList().IndexOf(index);

    public void SetMirrored(bool isMirrored) => m_visuals.LocalScale = new Vector3(isMirrored ? -1 : 1, 1, 1);

    public void SetReached(bool isReached) => m_hideWhenReached.ForEach(cover => cover.SetActive(!isReached));

    /// <returns>False if it has no such animation.</returns>
    public bool Shake() => Trigger(ShakeTrigger);

    /// <inheritdoc cref="Shake"/>
    public bool Break() => IsBroken = Trigger(BreakTrigger);

    public void StopBreakEffects() => m_breakEffects.ForEach(static effect => effect.Stop(clear: true));

    bool Trigger(string name)
    {
        if (m_animator == null || !m_animator.IsActiveAndEnabled || !m_animator.HasParameter(name)) return false;
        m_animator.SetTrigger(name);
        m_breakEffects.ForEach(static effect => effect.Play());
        return true;
    }
}
