/*
 * Turns a finger's movement into the pager's position and picks the page to settle on. BeginDrag
 * fixes the starting slot and the furthest reachable one, Drag moves the pages and tracks their
 * speed, and EndDrag hands the chosen slot to AnimateTo. WatchDrag has to run every frame during a
 * drag: it lets the speed of a resting finger decay and ends a drag whose touch has vanished.
 */
using Engine.Input;
using Engine.Loop;

namespace Core.UI;

/// <summary>How the pages follow a finger. Distances are in pages, speeds in pages a second.</summary>
public sealed partial class MainMenuPager
{
    /// <summary>Exponential decay rate of the drag speed while the finger rests.</summary>
    const float SpeedDecay = 20;

    [Authored] float m_flickSpeed = 1.2f;
    [Authored] float m_maxOvershoot = 0.12f;

    /// <summary>A pull this far towards a leaderboard that can't be opened shows the reason.</summary>
    [Authored] float m_blockedWarningPull = 0.06f;

    int m_dragPointer;

    /// <summary>Where the finger would have the pages without the rubber band.</summary>
    float m_rawPosition;

    int m_dragFromSlot;
    float m_dragStartPosition;
    float m_velocity;
    int m_lastDragFrame;
    bool m_leaderboardBlocked;

    public bool IsDragging { get; private set; }

    public bool BeginDrag(int pointerId)
    {
        if (!IsReady || IsDragging || HasForeignPage) return false;
        // A drag may catch the pages in mid-animation; it then counts from the slot they were
        // heading for.
        m_dragFromSlot = m_animating ? m_animTo : m_current;
        m_dragStartPosition = m_rawPosition = m_position;
        (IsDragging, m_animating, m_velocity, m_dragPointer, m_lastDragFrame) = (true, false, 0, pointerId, Time.Frame);
        // Decided once per drag. A leaderboard the pager has already opened stays reachable even
        // if the gate has closed since.
        m_leaderboardBlocked = !m_owned[LeaderboardSlot] && !CanOpenLeaderboard();
        m_maxSlot = m_leaderboardBlocked ? HomeSlot : LeaderboardSlot;
        return true;
    }

    public void Drag(int pointerId, float deltaPixels)
    {
        if (!IsDragging || pointerId != m_dragPointer || Screen.Width <= 0) return;
        float way = -deltaPixels / Screen.Width;
        m_rawPosition += way;
        // Moves halfway to the newest sample, which evens out jitter; the lower bound on time
        // prevents a division by zero.
        m_velocity += (way / MathF.Max(Time.UnscaledDelta, 0.0001f) - m_velocity) * 0.5f;
        m_lastDragFrame = Time.Frame;
        float inside = Math.Clamp(m_rawPosition, ShopSlot, m_maxSlot);
        SetPosition(inside + RubberBand(m_rawPosition - inside));
    }

    public void EndDrag(int pointerId)
    {
        if (!IsDragging || pointerId != m_dragPointer) return;
        IsDragging = false;
        // Tests the raw pull, because the rubber band shrinks it: at the default overshoot, 0.06
        // pages show as 0.024.
        if (m_leaderboardBlocked && m_rawPosition > HomeSlot + m_blockedWarningPull) ShowBlockedWarning();
        int target = Math.Clamp((int)TargetOnRelease(), ShopSlot, m_maxSlot);
        if (target != m_dragFromSlot) ReportSwipe(target);
        AnimateTo(target);
    }

    float TargetOnRelease()
    {
        if (MathF.Abs(m_velocity) < m_flickSpeed) return MathF.Round(m_position);
        // Adds the dragged distance to the starting slot. Caught at 0.6 on the way to slot 1 and
        // flicked to 0.8, this gives 1.2, hence slot 2, where the bare position would give 1.
        float reached = m_position - m_dragStartPosition + m_dragFromSlot;
        return m_velocity > 0 ? MathF.Ceiling(reached) : MathF.Floor(reached);
    }

    /// <summary>
    /// Small pulls move the pages at half the finger's pace, and the result approaches
    /// m_maxOvershoot without reaching it: at 0.12, an excess of 0.24 gives 0.06.
    /// </summary>
    float RubberBand(float excess) => m_maxOvershoot > 0
        ? MathF.Sign(excess) * m_maxOvershoot * (1 - 1 / (MathF.Abs(excess) * 0.5f / m_maxOvershoot + 1))
        : 0;

    void WatchDrag()
    {
        if (!IsDragging) return;
        if (PlayerInput.Touches.IsEmpty)
        {
            Log.Warning("[MainMenuPager] Drag ended without an EndDrag; releasing.", this);
            EndDrag(m_dragPointer);
        }
        else if (m_lastDragFrame != Time.Frame)
        {
            m_velocity *= MathF.Exp(-SpeedDecay * Time.UnscaledDelta);
        }
    }

    void ReportSwipe(int target)
    {
        // A failure here must not reach EndDrag, which has yet to call AnimateTo.
        try { TalvenAnalytics.SendEvent(new ScreenSwipedAnalyticsEvent((MenuPage)m_dragFromSlot, (MenuPage)target)); }
        catch (Exception exception) { Log.Exception(new Exception("Failed to send screen_swiped analytics", exception), this); }
    }
}
