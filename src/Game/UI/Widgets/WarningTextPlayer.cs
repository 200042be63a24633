using System.Numerics;
using Core.Boosters;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// A short message that comes in from above over everything, and fades. A new one takes the place of the one on the screen.
/// </summary>
public sealed class WarningTextPlayer : Component
{
    [Authored] Text m_warningText = null!;

    /// <summary>Carries the text.</summary>
    [Authored] Image m_plate = null!;

    [Authored] CanvasGroup m_group = null!;

    /// <summary>What a slow reader takes in each second, once the message was noticed.</summary>
    [Authored] float m_lettersPerSecond = 14, m_noticeSeconds = 1;

    /// <summary>Where the plate comes to rest, below the upper edge.</summary>
    [Authored] Rect m_place = null!;

    /// <summary>The plate's heights over its place: where it comes from, and where it rests.</summary>
    [Authored] float m_outY = 200, m_inY = -20;

    [Authored] float m_fadeInSeconds = 0.1f, m_slideSeconds = 0.32f, m_fadeOutSeconds = 0.3f;

    /// <summary>Units a second in which the place changes.</summary>
    [Authored] float m_yieldSpeed = 1000;

    /// <summary>A level's name and the balls that are left stay in sight.</summary>
    [Authored] float m_levelTopRowHeight = 200;

    /// <summary>So do the card of a booster that is in use and the time that Endless Balls have left.</summary>
    [Authored] float m_boosterCardFoot = 450;

    [Authored] Vector2 m_platePadding = new(110, 58);

    /// <summary>Longer lines would hide the button that closes a screen.</summary>
    [Authored] float m_longestLine = 690;

    /// <summary>Incremented by each message, so that only the latest one's time counts.</summary>
    int m_showing;

    TweenHandle m_fade, m_slide;

    public void ShowWarning(string warningText, float extraHoldSeconds = 0)
    {
        StopMotion();
        bool isSeen = m_plate.Owner.ActiveSelf;
        if (!isSeen) m_plate.Rect.AnchoredPosition = new Vector2(0, m_outY);
        else if (m_warningText.Value != warningText) PastLook.Keep(m_plate.Owner);
        if (!isSeen || m_warningText.Value != warningText) m_group.Alpha = 0;
        m_plate.Owner.SetActive(true);
        m_warningText.Value = warningText;
        float width = MathF.Min(m_warningText.Measure(float.MaxValue).X, m_longestLine);
        m_plate.Rect.Size = new Vector2(width, m_warningText.Measure(width).Y) + m_platePadding;
        m_fade = m_group.JTAlpha(1, m_fadeInSeconds, JTEase.Linear);
        m_slide = m_plate.Rect.JTAnchoredPosY(m_inY, m_slideSeconds, JTEase.OutBack);
        LeaveAsync(++m_showing, m_noticeSeconds + warningText.Length / m_lettersPerSecond + extraHoldSeconds).Forget();
    }

    /// <summary>Stays clear of whatever opens or begins meanwhile.</summary>
    public override void OnUpdate()
    {
        float y = Mathx.MoveTowards(m_place.AnchoredPosition.Y, -HeightInUse(), m_yieldSpeed * Time.Delta);
        m_place.AnchoredPosition = new Vector2(0, y);
    }

    public override void OnDisable()
    {
        StopMotion();
        m_plate.Owner.SetActive(false);
    }

    /// <summary>How much of the upper edge the player is looking at.</summary>
    float HeightInUse()
    {
        var hub = UIController.Instance;
        if (hub == null || !hub.GameplayUI.IsActive || hub.IsAnyBlockingUIShown) return 0;
        var boosters = BoosterManager.Instance;
        return boosters != null && (boosters.Armed != null || boosters.EffectActive) ? m_boosterCardFoot : m_levelTopRowHeight;
    }

    async Promise LeaveAsync(int showing, float seconds)
    {
        await Promise.Wait(seconds);
        if (this == null || showing != m_showing) return;
        m_fade = m_group.JTAlpha(0, m_fadeOutSeconds, JTEase.Linear);
        await Promise.Wait(m_fadeOutSeconds);
        if (this != null && showing == m_showing) m_plate.Owner.SetActive(false);
    }

    void StopMotion()
    {
        m_fade.Kill();
        m_slide.Kill();
    }
}
