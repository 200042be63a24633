/*
 * Keeps the fractional level that the bar shows and moves it there at once or through a tween.
 * Both ways go through ShowLevel, which stores the level, recomputes the fills and pushes them to
 * the realized rows; OnLateUpdate then lets the level indicator follow the tip. An instant fill
 * kills the running tween and raises m_climbSerial, which tells an older climb that it has been
 * replaced.
 */
using System.Numerics;

namespace Core.LiveOps.Journey;

/// <summary>How far the bar is filled, its climb, and the level at its tip.</summary>
public sealed partial class JourneyScreen
{
    const float OnMilestoneTolerance = 0.001f;

    [Authored] JourneyLevelIndicator m_levelIndicator = null!;

    /// <summary>0 makes every climb instant.</summary>
    [Authored] float m_fillClimbSecondsPerLevel = 0.04f;

    [Authored] float m_fillClimbMinDuration = 0.25f;
    [Authored] float m_fillClimbDuration = 0.9f;
    [Authored] EaseSelector m_fillClimbEase = JTEase.OutQuad;

    /// <summary>Fractional during a climb.</summary>
    float m_displayedLevel;

    float m_climbFromLevel, m_climbToLevel;

    /// <summary>Version of the latest climb or instant fill; an older climb leaves the bar alone when it ends.</summary>
    int m_climbSerial;

    TweenHandle m_fillTween;

    int DisplayCeilingLevel => m_entries.Count > 0 ? m_entries[^1].UnlockLevel : 0;

    public override void OnLateUpdate() => m_levelIndicator.Follow(
        FindTipInView(), mayShow: !IsAutoClaiming && !m_fillTween.IsValid && !IsStandingOnMilestone(), m_displayedLevel);

    void SetFillLevelInstant(float level)
    {
        m_climbSerial++;
        m_fillTween.Kill();
        ShowLevel(MathF.Min(level, DisplayCeilingLevel));
    }

    /// <summary>The bar never climbs down.</summary>
    async Promise AnimateFillToLevelAsync(int targetLevel)
    {
        float from = m_displayedLevel, to = Math.Min(targetLevel, DisplayCeilingLevel);
        bool isInstant = m_fillClimbSecondsPerLevel <= 0 || to <= from || DebugSkipAnimations;
        // A real climb passes through here too, at its starting level, to stop the previous tween
        // and take a new serial.
        SetFillLevelInstant(isInstant ? MathF.Max(from, to) : from);
        if (isInstant) return;

        int serial = m_climbSerial;
        (m_climbFromLevel, m_climbToLevel) = (from, to);
        // With the default values, 10 levels take 0.4 s, 3 levels are raised from 0.12 to 0.25 s,
        // and 50 levels are cut from 2 to 0.9 s.
        float duration = Math.Clamp((to - from) * m_fillClimbSecondsPerLevel, m_fillClimbMinDuration, m_fillClimbDuration);
        m_fillTween = TweenUtility.AnimateValue(Vector4.Zero, Vector4.One, duration, m_fillClimbEase, new ContextParams(this),
            static (in c, in _, _, now) => ((JourneyScreen)c.Context1!).ShowClimb(now.X));
        await m_fillTween;
        // Lands on the exact target, which the conversion to pixels and back might miss, unless
        // the screen has closed or a newer fill has taken over.
        if (IsOpen && serial == m_climbSerial) ShowLevel(to);
    }

    void ShowClimb(float progress)
    {
        // Interpolates in pixels, so the tip's speed along the bar doesn't depend on how many
        // levels a stretch of it spans.
        float pixel = float.Lerp(m_bar.LevelToPixel(m_climbFromLevel), m_bar.LevelToPixel(m_climbToLevel),
            Math.Clamp(progress, 0, 1));
        ShowLevel(Math.Clamp(m_bar.PixelToLevel(pixel), m_climbFromLevel, m_climbToLevel));
    }

    void ShowLevel(float level)
    {
        m_displayedLevel = level;
        m_bar.ApplyFillFractions(level);
        PushFillsToRealizedRows();
    }

    bool IsStandingOnMilestone()
    {
        foreach (var entry in m_entries)
        {
            if (MathF.Abs(entry.UnlockLevel - m_displayedLevel) <= OnMilestoneTolerance) return true;
        }

        return false;
    }

    /// <summary>The height of the bar's tip in the world, if the viewport shows it.</summary>
    float? FindTipInView()
    {
        // The last entry with any fill holds the tip. Without one the index is -1, which finds no
        // row, and a tip on an unrealized row gives null as well.
        int front = m_entries.FindLastIndex(static entry => entry.SlotFill > 0 || entry.TopFill > 0);
        if (!m_realizedRows.TryGetValue(front, out var row)) return null;
        Span<Vector3> corners = stackalloc Vector3[4];
        m_scroll.Viewport.GetWorldCorners(corners);
        float tip = row.ProgressFill.FillTopWorld.Y;
        return tip >= corners[0].Y && tip <= corners[1].Y ? tip : null;
    }
}
