/*
 * Gives the booster for a rewarded video and then withholds the video for a cooldown, whose end is
 * stored in Config under the booster's own key. RefreshAdButton shows the button, the countdown or
 * neither. A tap leads through OnWatchAdClicked to WatchAdAsync, whose OnEarned pays and starts
 * the cooldown; the popup closes afterwards.
 */
using Core.Boosters;
using Core.Economy;
using Core.LiveOps;
using DorvoBrumo.Ads;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>Some boosters can be had for a video, after which the next one has to wait.</summary>
public sealed partial class PurchaseBoosterPopup
{
    const string AdPlacementPrefix = "purchase_booster_";

    [Authored] int m_adRewardAmount = 1;
    [Authored] float m_adCooldownHours = 1;

    /// <summary>The background's bottom inset with and without the video.</summary>
    [Authored] float m_bgHeightLong = 113, m_bgHeightShort = 365;

    [Authored] Button? m_watchAdButton;
    [Authored] LocalizedText? m_watchAdLabel;

    /// <summary>Shown instead of the video button during the cooldown.</summary>
    [Authored] SceneObject? m_cooldownGroup;

    [Authored] CountdownView? m_countdownView;

    public long AdCooldownRemainingMs => Booster != null ? Booster.AdCooldownRemainingMs : 0;

    bool IsAdAllowed => BoosterAdForAllFeature.AdAllowedFor(Booster) && AppLovinMaxService.Instance.RewardedEnabled;

    bool IsAdAvailable => IsAdAllowed && AdCooldownRemainingMs == 0;

    /// <summary>
    /// The tall layout stays during the cooldown, because it depends on whether the video is
    /// allowed and not on whether it is available now.
    /// </summary>
    void RefreshAdButton()
    {
        bool isWaiting = IsAdAllowed && !IsAdAvailable;
        if (IsAdAllowed) RefreshWatchAdLabel();
        if (m_watchAdButton != null) m_watchAdButton.Owner.SetActive(IsAdAvailable);
        if (m_cooldownGroup != null) m_cooldownGroup.SetActive(isWaiting);
        SetBackgroundBottom(IsAdAllowed ? m_bgHeightLong : m_bgHeightShort);
        if (!isWaiting || m_countdownView == null) return;
        m_countdownView.SetAlwaysShowHours(true);
        // At the end of the countdown this method runs again, and swaps the countdown for the
        // button.
        m_countdownView.OnCountdownFinished = RefreshAdButton;
        m_countdownView.SetEndDate(Time.UtcNow.UtcDateTime.AddMilliseconds(AdCooldownRemainingMs));
    }

    void RefreshWatchAdLabel()
    {
        if (m_watchAdLabel == null)
            Log.Warning("[PurchaseBooster] The watch-ad label is not wired, so the ad button keeps its authored text.", this);
        else if (Booster!.PlusOneKey is { Length: > 0 } key) m_watchAdLabel.Key = key;
    }

    void OnWatchAdClicked()
    {
        // Checked again at the tap, as the button shows only the state of the last refresh.
        if (IsAdAvailable) RunGuarded(() => WatchAdAsync(Booster!));
    }

    async Promise WatchAdAsync(Booster booster)
    {
        // Remembers this showing before the wait, since the popup may be closed or shown anew
        // while the video plays.
        var (showing, isPaid) = (Showing, false);
        string placement = AdPlacementPrefix + ResourceNames.Of(booster.ResourceType);
        var reward = new Reward(booster.ResourceType, m_adRewardAmount);
        await UIController.Instance!.WatchRewardedAdAsync(placement, [reward], OnEarned);
        // Leaving here costs the player nothing: OnEarned has already paid, and only the feedback
        // and the closing are skipped.
        if (!isPaid || !IsStillShowing(showing)) return;
        m_purchaseFeedback?.Play();
        ExitPopup("ad");

        void OnEarned()
        {
            // The booster and its cooldown belong to the same step of the save. isPaid is set
            // last, so a grant that throws doesn't close the popup as paid.
            using var step = GlobalSave.BeginStep();
            BoosterManager.Grant(booster, m_adRewardAmount, EconomyTransaction.For("powerup_ad", PaymentMethod.Ad));
            StartAdCooldown(booster);
            isPaid = true;
        }
    }

    void StartAdCooldown(Booster booster)
    {
        // A negative setting counts as 0, and a long one is cut to the limit. One hour puts the
        // end 3,600,000 ms from now.
        var end = Time.UtcNow.AddHours(Math.Clamp(m_adCooldownHours, 0, Booster.LongestAdCooldownHours));
        Config.Set(booster.AdCooldownKey, end.ToUnixTimeMilliseconds(), ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }
}
