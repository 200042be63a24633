using Core.Economy;
using Core.Shop.Data;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>A life for a video. If the popup was opened from the lives badge, its heart flies there.</summary>
public sealed partial class AddLivesPopup
{
    const int RewardedLifeAmount = 1;
    const string AdPlacement = "add_lives";

    [Authored] Button m_yellowButton = null!;

    /// <summary>Where the heart takes off.</summary>
    [Authored] Image? m_rewardedLifeIcon;

    [Authored] SceneObject? m_lifeRegenPlusText;
    [Authored] bool m_flyLifeToBadgeOnRewarded = true;

    /// <summary>The label reads "+1", in place of a plus sign of its own.</summary>
    [Authored] bool m_rewardedCountCarriesSign;

    /// <summary>Seconds before the popup leaves and the heart takes off.</summary>
    [Authored] float m_rewardedExitDelay;

    [Authored] List<SceneObject> m_rewardedExitHide = [];
    [Authored] AnchoredPositionAnimation? m_rewardedExitPanelMove;
    [Authored] GraphicAlphaAnimation? m_rewardedExitFade;

    /// <summary>Takes no touches during the exit.</summary>
    [Authored] CanvasGroup? m_rewardedExitRaycaster;

    readonly StagedExit m_rewardedExit = new();

    /// <summary>An earned life is closing the popup.</summary>
    bool m_exiting;

    bool m_openedFromLivesBadge;

    public int RewardedLivesToAdd => Math.Clamp(Lives.MaxLives - Lives.Lives, 0, RewardedLifeAmount);

    string RewardedCountLabel => m_rewardedCountCarriesSign ? $"+{RewardedLivesToAdd}" : $"{RewardedLivesToAdd}";

    /// <summary>Call after opening the popup, which clears the flag.</summary>
    public void IsFromLivesBadge(bool fromLivesBadge) => m_openedFromLivesBadge = fromLivesBadge;

    [Callable]
    public void ShowRewardedCountOnIcon()
    {
        m_lifeRegenLivesCountText.Value = RewardedCountLabel;
        if (m_lifeRegenPlusText != null) m_lifeRegenPlusText.SetActive(!m_rewardedCountCarriesSign);
    }

    void OnYellowButtonClicked()
    {
        if (!IsLeaving) RunGuarded(WatchAdAsync);
    }

    async Promise WatchAdAsync()
    {
        var (showing, isPaid, flies) = (Showing, false, false);
        string label = RewardedCountLabel;
        var life = new Reward(GameResourceType.Life, RewardedLivesToAdd);

        // Until the heart takes off, the badge would show the new life already.
        var badge = m_openedFromLivesBadge ? LivesIconFlightFX.Instance : null;
        if (badge != null) badge.HoldCount();
        try
        {
            await UIController.Instance!.WatchRewardedAdAsync(AdPlacement, [life], OnEarned);
            if (!isPaid || !IsStillShowing(showing)) return;
            if (flies) FlyLifeToBadge(label);
        }
        finally
        {
            if (badge != null) badge.ReleaseCount();
        }

        if (m_openedFromLivesBadge) await PlayRewardedExitAsync();
        else Close();

        void OnEarned()
        {
            isPaid = true;
            if (IsStillShowing(showing)) (m_exiting, flies) = (true, m_openedFromLivesBadge && !IsSatisfied);
            GrantRewardedLives();
        }
    }

    void GrantRewardedLives()
    {
        if (RewardedLivesToAdd < 1) return;
        var transaction = EconomyTransaction.For("free_lives", PaymentMethod.Ad).WithSourceId(AdPlacement);
        EconomyService.Instance.Grant(GameResourceType.Life, RewardedLivesToAdd, transaction);
    }

    void FlyLifeToBadge(string label)
    {
        if (!m_flyLifeToBadgeOnRewarded || m_rewardedLifeIcon == null) return;
        var flight = LivesIconFlightFX.Instance;
        if (flight == null)
        {
            Log.Warning(
                "[AddLives] No LivesIconFlightFX on the menu's lives badge — the life just appears instead of flying.", this);
            return;
        }

        flight.Play(m_rewardedLifeIcon, label, !m_rewardedCountCarriesSign, delay: m_rewardedExitDelay).Forget();
    }

    async Promise PlayRewardedExitAsync()
    {
        bool ended = await m_rewardedExit.PlayAsync(
            m_rewardedExitHide, m_rewardedExitFade, m_rewardedExitPanelMove, m_rewardedExitRaycaster, m_rewardedExitDelay);
        if (ended) Hide();
    }
}
