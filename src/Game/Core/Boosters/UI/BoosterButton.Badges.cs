/*
 * Chooses the button's badge. RefreshBadges derives the state from the owned count and whether the
 * booster is free, and RefreshOffer divides the empty state between video and purchase.
 * PollAdOffer repeats only that second choice, relying on m_isEmpty from the last RefreshBadges.
 */
using System.Globalization;
using Core.Texts;
using DorvoBrumo.Ads;
using Engine.Loop;
using Engine.UI;

namespace Core.Boosters;

/// <summary>The button shows one badge: free, how many are left, or how to get more.</summary>
public partial class BoosterButton
{
    const float AdArmPollInterval = 1;

    [Authored] Text? m_countText;
    [Authored] SceneObject? m_countObject;
    [Authored] SceneObject? m_purchaseButton;
    [Authored] SceneObject? m_watchAddButton;
    [Authored] SceneObject? m_freeParent;
    [Authored] string m_freeLocKey = "_free";

    bool m_isEmpty;
    float m_adArmPollTimer;

    void WriteFreeLabel()
    {
        if (m_freeParent == null) return;
        string free = Loc.GetOrRaw(m_freeLocKey) ?? "";
        foreach (var label in m_freeParent.GetAllBelow<Text>(includeInactive: true)) label.Value = free;
    }

    void RefreshBadges()
    {
        int count = BoosterManager.OwnedCount(m_booster);
        bool isFree = m_manager != null && m_manager.IsFree(m_booster);
        // A free booster isn't empty even with none owned: 0 and free shows the free badge, 0 and
        // not free an offer, 3 and not free the count.
        m_isEmpty = !isFree && count < 1;
        if (m_countText != null) m_countText.Value = count.ToString(CultureInfo.InvariantCulture);
        m_freeParent.SetActiveIfPresent(isFree);
        m_countObject.SetActiveIfPresent(!isFree && !m_isEmpty);
        RefreshOffer();
    }

    void RefreshOffer()
    {
        bool offersVideo = m_isEmpty && BoosterAdForAllFeature.AdAllowedFor(m_booster) && m_booster.AdCooldownRemainingMs <= 0
            && AppLovinMaxService.Instance.RewardedEnabled;
        m_watchAddButton.SetActiveIfPresent(offersVideo);
        m_purchaseButton.SetActiveIfPresent(m_isEmpty && !offersVideo);
    }

    /// <summary>No event tells when the server allows videos, or when their cooldown ends.</summary>
    void PollAdOffer()
    {
        // The timer runs only while empty. It starts at 0, so the first poll refreshes at once;
        // unscaled time keeps it going while the game's time is stopped.
        if (!m_isEmpty || (m_adArmPollTimer -= Time.UnscaledDelta) > 0) return;
        m_adArmPollTimer = AdArmPollInterval;
        RefreshOffer();
    }
}
