/*
 * Drives two fill images from the level controller's endless-moves state, once per update. While
 * the effect is pending, the fill climbs with locally summed time; afterwards it follows the
 * remaining share that the level reports, and tick and tack alternate unless the level is paused.
 * Leaving the active state resets the local timers.
 */
using Core.Gameplay;
using Engine.Loop;
using Engine.UI;

namespace Core.Boosters;

/// <summary>The button of Endless Balls: a ring that fills while it waits for the shot, then runs down with a ticking.</summary>
public sealed class InfiniteMovesBoosterButton : BoosterButton
{
    [Authored] Image? m_radial;
    [Authored] Image? m_screenProgress;

    float m_elapsed;
    float m_tickTimer;
    bool m_nextIsTack;

    protected override bool BoosterActive => LevelController.Instance != null && LevelController.Instance.InfiniteMovesActive;

    protected override float ScreenLingerSeconds => 0;

    public override void OnUpdate()
    {
        base.OnUpdate();
        float fill = 0;
        if (BoosterActive && BoosterDef is InfiniteMovesBooster booster) fill = Advance(booster, LevelController.Instance!);
        else (m_elapsed, m_tickTimer, m_nextIsTack) = (0, 0, false);
        if (m_radial != null) m_radial.FillAmount = fill;
        if (m_screenProgress != null) m_screenProgress.FillAmount = fill;
    }

    /// <returns>How full the ring is.</returns>
    float Advance(InfiniteMovesBooster booster, LevelController level)
    {
        if (level.InfiniteMovesPending)
        {
            m_elapsed += Time.Delta;
            // A fill-up time of zero or less counts as full at once, which also avoids dividing by
            // zero.
            return booster.FillUpTime > 0 ? MathF.Min(m_elapsed / booster.FillUpTime, 1) : 1;
        }

        float left = level.InfiniteMovesRemaining01;
        if (!level.InfiniteMovesPaused) Tick(booster, left * booster.Duration);
        return left;
    }

    void Tick(InfiniteMovesBooster booster, float secondsLeft)
    {
        float interval = secondsLeft <= booster.FastTickFinalSeconds ? booster.FastTickInterval : booster.TickInterval;
        if (interval <= 0 || (m_tickTimer += Time.Delta) < interval) return;
        // Subtracting keeps the overshoot: at an interval of 0.5 and a timer of 0.52, 0.02 counts
        // towards the next sound.
        m_tickTimer -= interval;
        (m_nextIsTack ? booster.Tack : booster.Tick)?.Play();
        m_nextIsTack = !m_nextIsTack;
    }
}
