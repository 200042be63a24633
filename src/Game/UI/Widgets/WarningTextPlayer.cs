using System.Numerics;
using Core.Boosters;
using Engine.Animation;
using Engine.UI;

namespace Core.UI;

/// <summary>A short message that comes in from above over everything, and fades. A new one replaces the one on the screen.</summary>
public sealed class WarningTextPlayer : Component
{
    /// <summary>Seconds into its clip at which a message is fully seen, and is held.</summary>
    const float HoldAt = 0.5f;

    [Authored] Text m_warningText = null!;

    /// <summary>On the plate that carries the text; its clip shows and hides both.</summary>
    [Authored] Animator m_animator = null!;

    /// <summary>Where the plate comes to rest, below the upper edge.</summary>
    [Authored] Rect m_place = null!;

    /// <summary>A level's name and the balls that are left stay in sight.</summary>
    [Authored] float m_levelTopRowHeight = 200;

    /// <summary>So do the card of a booster that is in use and the time that Endless Balls have left.</summary>
    [Authored] float m_boosterCardFoot = 450;

    [Authored] float m_platePadding = 110;
    [Authored] float m_plateMaxWidth = 980;
    [Authored] float m_oneLineHeight = 124, m_twoLinesHeight = 184;

    int m_holdId;

    public void ShowWarning(string warningText, float extraHoldSeconds = 0)
    {
        int holdId = ++m_holdId;
        m_animator.Speed = 1;
        m_warningText.Value = warningText;
        var plate = m_animator.Owner;
        plate.SetActive(false);
        plate.SetActive(true);
        if (plate.TryGet(out Rect? rect))
        {
            float width = m_warningText.Measure(float.MaxValue).X + m_platePadding;
            (rect.Width, rect.Height) = width > m_plateMaxWidth ? (m_plateMaxWidth, m_twoLinesHeight) : (width, m_oneLineHeight);
        }

        m_place.AnchoredPosition = new Vector2(0, -HeightInUse());
        if (extraHoldSeconds > 0) HoldAsync(holdId, extraHoldSeconds).Forget();
    }

    /// <summary>How much of the upper edge the player is looking at.</summary>
    float HeightInUse()
    {
        var hub = UIController.Instance;
        if (hub == null || !hub.GameplayUI.IsActive || hub.IsAnyBlockingUIShown) return 0;
        var boosters = BoosterManager.Instance;
        return boosters != null && (boosters.Armed != null || boosters.EffectActive) ? m_boosterCardFoot : m_levelTopRowHeight;
    }

    async Promise HoldAsync(int holdId, float seconds)
    {
        await Promise.Wait(HoldAt);
        if (this == null || holdId != m_holdId) return;
        m_animator.Speed = 0;
        await Promise.Wait(seconds);
        if (this != null && holdId == m_holdId) m_animator.Speed = 1;
    }
}
