using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.Journey;

/// <summary>What both kinds of row share: the level, a piece of the bar, and a lock that breaks.</summary>
public abstract class JourneyRow : Component
{
    [Authored] JourneySlotArt m_slotArt = null!;

    /// <summary>Marks the middle of the slot; the bottom of the fill if there is none.</summary>
    [Authored] Rect? m_slotCentreRect;

    /// <summary>Its bottom marks where the bar of the row below ends; the bottom of the fill if there is none.</summary>
    [Authored] Rect? m_barEntryRect;

    [Authored] Animator m_lockAnimator = null!;
    [Authored] string m_lockBreakTrigger = "Break";
    [Authored] string m_lockIdleState = "Idle";

    /// <summary>Plays when its object is switched on.</summary>
    [Authored] ParticleSystem m_lockBreakParticle = null!;

    public string MilestoneId { get; private set; } = "";

    [Authored] public JourneyProgressFill ProgressFill { get; private set; } = null!;

    [Authored] protected Text LevelText { get; private set; } = null!;

    [Authored] protected float LockBreakDuration { get; private set; } = 0.6f;

    /// <summary>From the start of the lock's break; negative for before it.</summary>
    [Authored] protected float LockBreakParticleDelay { get; private set; }

    public virtual void Bind(in JourneyRowData data)
    {
        MilestoneId = data.MilestoneId;
        m_slotArt.Apply(data.IsLadderBottom, data.IsLadderTop);
        SetProgressFill(data);
        ShowLock(!data.Claimed);
        PutAway(m_lockBreakParticle);
    }

    public void SetProgressFill(in JourneyRowData data) => ProgressFill.SetFill(data.SlotFill, data.TopFill, data.AboveStarted);

    public JourneyRowGeometry Measure()
    {
        var (bottom, top) = HeightsOf(Get<Rect>()!);
        float piece = HeightsOf(ProgressFill.FillRect).Bottom;
        var slot = m_slotCentreRect != null ? HeightsOf(m_slotCentreRect) : (Bottom: piece, Top: piece);
        float entry = m_barEntryRect != null ? HeightsOf(m_barEntryRect).Bottom : piece;
        return new JourneyRowGeometry(
            top - bottom, piece - bottom, (slot.Bottom + slot.Top) / 2 - bottom, entry - bottom, ProgressFill.AuthoredSlotTop);
    }

    protected static void PutAway(ParticleSystem particles)
    {
        particles.Stop(withChildren: true, clear: true);
        particles.Owner.SetActive(false);
    }

    /// <summary>Rows are recycled: an animation asks this after each wait.</summary>
    protected bool StillShows(string milestoneId) => this != null && Owner.IsActive && MilestoneId == milestoneId;

    protected void ShowLock(bool isLocked)
    {
        m_lockAnimator.Owner.SetActive(isLocked);
        if (!isLocked || !m_lockAnimator.Owner.IsActive) return;
        m_lockAnimator.ResetTrigger(m_lockBreakTrigger);
        m_lockAnimator.Play(m_lockIdleState, layer: 0);
        m_lockAnimator.Advance(0);
    }

    protected Promise PlayLockBreakAsync()
    {
        m_lockAnimator.SetTrigger(m_lockBreakTrigger);
        return Promise.Wait(LockBreakDuration);
    }

    /// <summary>Starts the particle's clock, for a lock that is due to break in so many seconds.</summary>
    /// <returns>How much longer the lock must wait for a particle that comes before it.</returns>
    protected float ScheduleLockBreakParticle(float secondsToBreak)
    {
        float wait = secondsToBreak + LockBreakParticleDelay;
        PlayLockBreakParticleAsync(MathF.Max(wait, 0)).Forget();
        return MathF.Max(-wait, 0);
    }

    async Promise PlayLockBreakParticleAsync(float waitSeconds)
    {
        string id = MilestoneId;
        if (waitSeconds > 0) await Promise.Wait(waitSeconds);
        if (StillShows(id)) m_lockBreakParticle.Owner.SetActive(true);
    }

    (float Bottom, float Top) HeightsOf(Rect rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        return (Owner.ToLocal(corners[0]).Y, Owner.ToLocal(corners[1]).Y);
    }
}
