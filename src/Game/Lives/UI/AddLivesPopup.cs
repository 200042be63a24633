using Core.Economy;
using Core.Events;
using Core.Gameplay;
using Core.Lives;
using Core.Shop.Data;
using Core.Texts;
using DorvoBrumo.Ads;
using Engine.Languages;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.UI;

/// <summary>Refills all missing lives for coins, or one for a video. It never starts a level itself.</summary>
public sealed class AddLivesPopup : Popup
{
    const int RewardedLifeAmount = 1;
    const string AdPlacement = "add_lives";

    /// <summary>Coins for a refill, however many lives are missing.</summary>
    [Authored] IntVariable m_livesPrice = null!;

    [Authored] List<Text> m_headerText = [];
    [Authored] Text m_priceText = null!;
    [Authored] Button m_exitButton = null!, m_actionButton = null!;

    /// <summary>Exactly one of the two is active.</summary>
    [Authored] SceneObject m_livesFullParent = null!, m_lifeRegenParent = null!;

    [Authored] Text m_fullLivesLivesCountText = null!, m_lifeRegenLivesCountText = null!;
    [Authored] Text? m_lifeRegenCountdownText;
    [Authored] Feedback? m_refillFeedback;

    /// <summary>The player's coins lie over the menu's own counter, or else over the level's plate.</summary>
    [Authored] SceneObject m_menuWallet = null!, m_levelWallet = null!;

    /// <summary>Plays a video for a life. It is purple by now.</summary>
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

    bool m_wentToShop;
    float m_countdownTimer;

    /// <summary>As it is shown: the server may change it meanwhile.</summary>
    int m_price;

    readonly StagedExit m_rewardedExit = new();

    /// <summary>An earned life is closing the popup.</summary>
    bool m_exiting;

    bool m_openedFromLivesBadge;

    public int RewardedLivesToAdd => Math.Clamp(Lives.MaxLives - Lives.Lives, 0, RewardedLifeAmount);

    static LifeService Lives => LifeService.Instance;

    bool IsSatisfied => !Lives.LivesAreMissing;

    bool IsLeaving => m_exiting || IsClosing;

    string RewardedCountLabel => m_rewardedCountCarriesSign ? $"+{RewardedLivesToAdd}" : $"{RewardedLivesToAdd}";

    public override void OnCreate()
    {
        m_actionButton.Clicked.Add(OnActionButtonClicked);
        m_yellowButton.Clicked.Add(OnYellowButtonClicked);
        m_exitButton.Clicked.Add(OnExitButtonClicked);
    }

    public override void OnUpdate()
    {
        m_countdownTimer += Time.UnscaledDelta;
        if (m_countdownTimer >= 1) UpdateCountdown();
    }

    /// <summary>Sets what opened the popup. Call after opening it, which clears the flag.</summary>
    public void IsFromLivesBadge(bool fromLivesBadge) => m_openedFromLivesBadge = fromLivesBadge;

    [Callable]
    public void ShowRewardedCountOnIcon()
    {
        m_lifeRegenLivesCountText.Value = RewardedCountLabel;
        if (m_lifeRegenPlusText != null) m_lifeRegenPlusText.SetActive(!m_rewardedCountCarriesSign);
    }

    protected override void OnOpen()
    {
        m_exiting = m_openedFromLivesBadge = false;
        bool isOverMenu = UIController.Instance != null && UIController.Instance.MainUI.IsActive;
        m_menuWallet.SetActive(isOverMenu);
        m_levelWallet.SetActive(!isOverMenu);
        if (m_rewardedLifeIcon != null) m_rewardedLifeIcon.Owner.SetActive(true);
        if (m_lifeRegenPlusText != null) m_lifeRegenPlusText.SetActive(true);
        m_yellowButton.Owner.SetActive(AppLovinMaxService.Instance.RewardedEnabled);
        Lives.LivesChanged += OnLivesChanged;
        Localization.SelectedLocaleChanged += RefreshDisplay;
        RefreshDisplay();
        if (!ShouldShow()) CloseSatisfied();
    }

    protected override void OnClosed()
    {
        m_rewardedExit.Restore();
        Lives.LivesChanged -= OnLivesChanged;
        Localization.SelectedLocaleChanged -= RefreshDisplay;
    }

    /// <summary>Not for a player who went to the shop from here and came back with unlimited lives.</summary>
    bool ShouldShow()
    {
        if (!m_wentToShop) return true;
        Log.Message("Returned from shop");
        m_wentToShop = Lives.HasUnlimited;
        if (m_wentToShop) Log.Message("Has unlimited lives");
        return !m_wentToShop;
    }

    void RefreshDisplay(Locale? locale = null)
    {
        int lives = Lives.Lives;
        string header = Loc.Get(lives > 0 ? "popup.lives.more_lives" : "popup.lives.out_of_lives");
        foreach (var label in m_headerText) label.Value = header;
        m_price = m_livesPrice.Value;
        m_priceText.Value = NumberFormat.Grouped(m_price);
        m_lifeRegenLivesCountText.Value = lives.ToString();
        m_fullLivesLivesCountText.Value = Lives.MaxLives.ToString();
        m_livesFullParent.SetActive(lives >= Lives.MaxLives);
        m_lifeRegenParent.SetActive(lives < Lives.MaxLives);
        UpdateCountdown();
    }

    void UpdateCountdown()
    {
        m_countdownTimer = 0;
        if (m_lifeRegenCountdownText != null && m_lifeRegenParent.ActiveSelf && !IsLeaving)
            m_lifeRegenCountdownText.Value = LifeTimeText.Of(Lives.RegenRemainingMs);
    }

    void OnLivesChanged()
    {
        if (IsLeaving) return;
        if (IsSatisfied) CloseSatisfied();
        else RefreshDisplay();
    }

    void OnActionButtonClicked()
    {
        if (IsLeaving) return;
        if (IsSatisfied || TryRefill()) CloseSatisfied();
        else OpenShop();
    }

    bool TryRefill()
    {
        Reward[] missing = [new(GameResourceType.Life, Lives.MaxLives - Lives.Lives)];
        var transaction = EconomyTransaction.For("buy_lives", PaymentMethod.Coins);
        if (!EconomyService.Instance.TryPurchase(GameResourceType.Coin, m_price, missing, transaction, out _))
            return false;
        m_refillFeedback?.Play();
        return true;
    }

    [Callable]
    void OpenShop()
    {
        if (IsLeaving || UIController.Instance == null) return;
        m_wentToShop = true;
        UIController.Instance.ShowShopUI(true, ShopOpenSource.AddLivesPopup);
    }

    void OnExitButtonClicked()
    {
        if (!m_exiting) Close();
    }

    void CloseSatisfied()
    {
        if (IsClosing) return;
        Close();
        Service.EventManager.SendEvent(new LivesPurchasedEvent());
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
            EconomyService.Instance.Grant(
                [life], EconomyTransaction.For("free_lives", PaymentMethod.Ad).WithSourceId(AdPlacement));
        }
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
        if (ended) CloseAtOnce();
    }
}
