/*
 * Offers one booster for coins or for a rewarded video, and reports each opening and closing to
 * analytics. SetBooster names the booster and the source, OnOpen notes the stock, and
 * RefreshDetails fills in the price and the video area. A purchase or a finished video adds stock
 * and closes through ExitPopup, which records how the popup was closed. OnClosed then compares the
 * stock with the noted count to decide whether to select the booster.
 */
using Core.Analytics.Popups;
using Core.Boosters;
using Core.Economy;
using Core.Gameplay;
using Core.LiveOps;
using Core.Shop.Data;
using Core.Texts;
using DorvoBrumo.Ads;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.UI;

/// <summary>Sells a booster of which the player has none left, and selects it once it is bought.</summary>
public sealed class PurchaseBoosterPopup : BoosterPopup
{
    public const string SourceBoosterButton = "booster_button";
    public const string SourcePlayPopup = "play_popup";
    public const string SourceTryAgainPopup = "try_again_popup";

    /// <summary>Followed by the resource's name: the sentence that says what the booster does.</summary>
    const string DescriptionKeyPrefix = "booster.about.";

    const string AdPlacementPrefix = "purchase_booster_";
    const string PopupName = "purchase_booster";

    [Authored] BoosterPurchaseConfig? m_purchaseConfig;
    [Authored] Text m_priceText = null!, m_amountText = null!;
    [Authored] Text? m_descriptionText;
    [Authored] Button m_actionButton = null!, m_exitButton = null!;
    [Authored] Feedback? m_purchaseFeedback;
    [Authored] int m_adRewardAmount = 1;
    [Authored] float m_adCooldownHours = 1;

    /// <summary>The background's bottom inset with and without the video.</summary>
    [Authored] float m_bgHeightLong = 113, m_bgHeightShort = 365;

    [Authored] Button? m_watchAdButton;
    [Authored] LocalizedText? m_watchAdLabel;

    /// <summary>Shown instead of the video button during the cooldown.</summary>
    [Authored] SceneObject? m_cooldownGroup;

    [Authored] CountdownView? m_countdownView;
    [Authored] SceneObject m_menuWallet = null!, m_levelWallet = null!;

    /// <summary>
    /// The stock against which OnClosed measures whether anything was gained.
    /// </summary>
    int m_ownedAtOpen;
    string? m_openSource;
    /// <summary>
    /// Set only between a reported opening and its closing, so it pairs the two events.
    /// </summary>
    PopupContext? m_openContext;
    double m_openRealtime;

    /// <summary>Null unless the player has closed the popup.</summary>
    string? m_closeMethod;

    bool m_shopOpened;

    public long AdCooldownRemainingMs => Booster != null ? Booster.AdCooldownRemainingMs : 0;

    /// <summary>
    /// Ignores the cooldown: it decides whether the video area exists at all, while IsAdAvailable
    /// decides whether a video can start now.
    /// </summary>
    bool IsAdAllowed => BoosterAdForAllFeature.AdAllowedFor(Booster) && AppLovinMaxService.Instance.RewardedEnabled;

    bool IsAdAvailable => IsAdAllowed && AdCooldownRemainingMs == 0;

    static bool IsShopOpen => UIController.Instance != null && UIController.Instance.ShopUI.IsShown;

    public override void OnCreate()
    {
        m_actionButton.Clicked.Add(OnActionButtonClicked);
        m_exitButton.Clicked.Add(() => ExitPopup("close"));
        if (m_watchAdButton != null) m_watchAdButton.Clicked.Add(OnWatchAdClicked);
    }

    /// <param name="source">From where it is opened, for the reports.</param>
    public void SetBooster(Booster? booster, string? source)
    {
        (m_openSource, m_ownedAtOpen) = (source, BoosterManager.OwnedCount(booster));
        Present(booster);
    }

    /// <summary>
    /// Returns false with zeros while the config or the booster is missing; otherwise the config
    /// decides.
    /// </summary>
    public bool TryGetOffer(out int amount, out int price)
    {
        (amount, price) = (0, 0);
        return m_purchaseConfig != null && Booster != null && m_purchaseConfig.TryGet(Booster.ResourceType, out amount, out price);
    }

    protected override void OnOpen()
    {
        bool isOverMenu = UIController.Instance != null && UIController.Instance.MainUI.IsActive;
        m_menuWallet.SetActive(isOverMenu);
        m_levelWallet.SetActive(!isOverMenu);
        // Counted again, as the stock may have changed since SetBooster.
        m_ownedAtOpen = BoosterManager.OwnedCount(Booster);
        base.OnOpen();
        // Also clears the close method and the shop flag left from the previous showing.
        SendPopupOpen();
    }

    /// <summary>
    /// Opened with 0 owned and closed after buying 3, the check 3 &gt; 0 selects the booster;
    /// closed with 0 still owned, it selects nothing.
    /// </summary>
    protected override void OnClosed()
    {
        base.OnClosed();

        // Bought here, earned by a video, or fetched from the shop meanwhile; but not when hidden from outside.
        bool selects = m_closeMethod != null && BoosterManager.OwnedCount(Booster) > m_ownedAtOpen;
        SendPopupClose();
        if (selects) SelectPurchased(Booster!);
    }

    protected override void RefreshDetails(Booster booster)
    {
        bool isSold = TryGetOffer(out int amount, out int price);
        m_priceText.Value = isSold ? NumberFormat.Grouped(price) : "";
        m_amountText.Value = isSold ? $"x{amount}" : "";
        if (m_descriptionText != null)
            m_descriptionText.Value = Loc.Get(DescriptionKeyPrefix + ResourceNames.Of(booster.ResourceType));
        RefreshAdButton();
    }

    static void SelectPurchased(Booster booster)
    {
        // Boosters for the start of a level go into the shared selection, which needs no manager
        // instance; others are selected only if one exists.
        if (booster.IsPreLevel) BoosterManager.SetPreLevelArmed(booster, on: true, free: false);
        else if (BoosterManager.Instance != null) BoosterManager.Instance.Select(booster);
    }

    void OnActionButtonClicked()
    {
        // A click during closing is ignored, so one showing can't charge twice while it goes away.
        if (Booster == null || IsClosing) return;
        var type = Booster.ResourceType;
        if (!TryGetOffer(out int amount, out int price))
        {
            string table = m_purchaseConfig != null ? m_purchaseConfig.Name : "null config";
            Log.Warning($"[PurchaseBooster] No purchase entry configured for {type} in {table}.", this);
            return;
        }

        // With too few coins the popup stays open beneath the shop, so a booster fetched there
        // still counts when the player closes it.
        if (!EconomyService.Instance.CanSpend(GameResourceType.Coin, price))
        {
            OpenShop();
            return;
        }

        var transaction = EconomyTransaction.For("buy_powerup", PaymentMethod.Coins).WithSourceId(ResourceNames.Of(type));
        Reward[] goods = [new(type, amount)];
        // A failed purchase leaves the popup open, without feedback.
        if (!EconomyService.Instance.TryPurchase(GameResourceType.Coin, price, goods, transaction, out _)) return;
        m_purchaseFeedback?.Play();
        ExitPopup("action");
    }

    [Callable]
    void OpenShop()
    {
        m_shopOpened = true;
        if (UIController.Instance != null)
            UIController.Instance.ShowShopUI(true, ShopOpenSource.PurchaseBoosterPopup);
    }

    void ExitPopup(string closeMethod)
    {
        // Must be set before Close, because OnClosed takes null to mean that the player did not
        // close the popup.
        m_closeMethod = closeMethod;
        Close();
    }

    void RefreshAdButton()
    {
        // There are three cases: no video allowed hides both button and cooldown group, a ready
        // video shows the button, and a running cooldown shows the group.
        bool isWaiting = IsAdAllowed && !IsAdAvailable;
        if (IsAdAllowed) RefreshWatchAdLabel();
        if (m_watchAdButton != null) m_watchAdButton.Owner.SetActive(IsAdAvailable);
        if (m_cooldownGroup != null) m_cooldownGroup.SetActive(isWaiting);
        SetBackgroundBottom(IsAdAllowed ? m_bgHeightLong : m_bgHeightShort);
        if (!isWaiting || m_countdownView == null) return;
        m_countdownView.SetAlwaysShowHours(true);
        // The end of the countdown runs this method again, which swaps the cooldown group for the
        // button.
        m_countdownView.OnCountdownFinished = RefreshAdButton;
        // The remaining time becomes an absolute end: 90,000 ms left at 12:00:00 gives 12:01:30.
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
        // Availability is checked again, as it may have changed since the button was shown.
        if (IsAdAvailable) RunGuarded(() => WatchAdAsync(Booster!));
    }

    async Promise WatchAdAsync(Booster booster)
    {
        // Remembers the current showing before the wait, so that a video that ends later can't
        // close a different one.
        var (showing, isPaid) = (Showing, false);
        string placement = AdPlacementPrefix + ResourceNames.Of(booster.ResourceType);
        var reward = new Reward(booster.ResourceType, m_adRewardAmount);
        await UIController.Instance!.WatchRewardedAdAsync(placement, [reward], OnEarned);
        // Only the feedback and the closing depend on this; the booster has already been granted
        // in OnEarned.
        if (!isPaid || !IsStillShowing(showing)) return;
        m_purchaseFeedback?.Play();
        ExitPopup("ad");

        void OnEarned()
        {
            // Granted in the callback and not after the wait, so the player keeps the reward even
            // if the popup has gone meanwhile.
            BoosterManager.Grant(booster, m_adRewardAmount, EconomyTransaction.For("powerup_ad", PaymentMethod.Ad));
            StartAdCooldown(booster);
            isPaid = true;
        }
    }

    void StartAdCooldown(Booster booster)
    {
        // Negative hours count as zero, which ends the cooldown at once. One hour puts the stored
        // end 3,600,000 ms after now.
        var end = Time.UtcNow.AddHours(Math.Max(m_adCooldownHours, 0));
        Config.Set(booster.AdCooldownKey, end.ToUnixTimeMilliseconds(), ConfigFlags.Synced);
    }

    /// <summary>An analytics failure never breaks the popup.</summary>
    void SendPopupOpen() => Log.Guard(() =>
    {
        (m_openContext, m_closeMethod, m_shopOpened) = (null, null, false);
        // The context was cleared just above, so an opening without a booster reports neither an
        // open nor a close.
        if (Booster == null) return;
        var custom = PopupCustomParams.Create()
            .Add("source", m_openSource)
            .Add("item", ResourceNames.Of(Booster.ResourceType))
            .Add("owned", m_ownedAtOpen)
            .AddNullable("price", TryGetOffer(out _, out int price) ? price : null)
            .Add("ad_allowed", IsAdAllowed)
            .Add("ad_available", IsAdAvailable)
            .Add("cooldown_remaining_ms", IsAdAllowed ? AdCooldownRemainingMs : 0);
        m_openContext = new PopupContext(PopupName, "manual", LevelController.SessionId, custom);
        m_openRealtime = Time.SinceStart;
        TalvenAnalytics.SendEvent(new PopupOpenAnalyticsEvent(m_openContext));
    });

    void SendPopupClose() => Log.Guard(() =>
    {
        if (m_openContext is not { } context) return;
        // Cleared before sending, so one opening yields at most one close event.
        m_openContext = null;
        // Seconds become whole milliseconds: 2.3456 s is reported as 2346, and a negative span as
        // 0.
        long openMs = Math.Max(0, (long)Math.Round((Time.SinceStart - m_openRealtime) * 1000));
        // Without a close by the player, an open shop is taken as the reason, and otherwise the
        // popup counts as hidden.
        string method = m_closeMethod ?? (IsShopOpen ? "shop" : "hidden");
        TalvenAnalytics.SendEvent(new PopupCloseAnalyticsEvent(context, method, m_shopOpened, openMs));
    });
}
