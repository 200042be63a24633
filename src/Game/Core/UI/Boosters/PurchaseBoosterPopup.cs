/*
 * Sells a fixed amount of one booster for coins, both numbers coming from the purchase config.
 * SetBooster chooses the booster, OnOpen notes how many the player owns, and the action button
 * either buys or, if coins are short, opens the shop. Purchase, video and exit button all end in
 * ExitPopup. OnClosed then compares the owned count with the noted one to decide whether to select
 * the booster.
 */
using Core.Boosters;
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Core.Texts;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.UI;

/// <summary>Sells a booster of which the player has none left, and selects it once it is bought.</summary>
public sealed partial class PurchaseBoosterPopup : BoosterPopup
{
    public const string SourceBoosterButton = "booster_button";
    public const string SourcePlayPopup = "play_popup";
    public const string SourceTryAgainPopup = "try_again_popup";

    /// <summary>Followed by the resource's name: the sentence that says what the booster does.</summary>
    const string DescriptionKeyPrefix = "booster.about.";

    [Authored] BoosterPurchaseConfig? m_purchaseConfig;
    [Authored] Text m_priceText = null!, m_amountText = null!;
    [Authored] Text? m_descriptionText;
    [Authored] Button m_actionButton = null!, m_exitButton = null!;
    [Authored] Feedback? m_purchaseFeedback;

    int m_ownedAtOpen;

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
    /// False without a config, a booster or an entry for its resource. Both numbers are set to 0
    /// first, because the condition may stop before TryGet assigns them.
    /// </summary>
    public bool TryGetOffer(out int amount, out int price)
    {
        (amount, price) = (0, 0);
        return m_purchaseConfig != null && Booster != null && m_purchaseConfig.TryGet(Booster.ResourceType, out amount, out price);
    }

    protected override void OnOpen()
    {
        // Counted anew, since the number may have changed after SetBooster. It must precede the
        // report, which sends it, and OnClosed measures the gain against it.
        m_ownedAtOpen = BoosterManager.OwnedCount(Booster);
        base.OnOpen();
        SendPopupOpen();
    }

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
        // A booster without an entry shows empty texts rather than a price of 0 and "x0".
        bool isSold = TryGetOffer(out int amount, out int price);
        m_priceText.Value = isSold ? NumberFormat.Grouped(price) : "";
        m_amountText.Value = isSold ? $"x{amount}" : "";
        if (m_descriptionText != null)
            m_descriptionText.Value = Loc.Get(DescriptionKeyPrefix + ResourceNames.Of(booster.ResourceType));
        RefreshAdButton();
    }

    /// <summary>
    /// A pre-level booster is armed, which needs no BoosterManager instance; any other is selected
    /// only if there is one, and otherwise just stays owned.
    /// </summary>
    static void SelectPurchased(Booster booster)
    {
        if (booster.IsPreLevel) BoosterManager.SetPreLevelArmed(booster, on: true, free: false);
        else if (BoosterManager.Instance != null) BoosterManager.Instance.Select(booster);
    }

    void OnActionButtonClicked()
    {
        // The check for closing keeps a second tap from buying again while the popup goes away.
        if (Booster == null || IsClosing) return;
        var type = Booster.ResourceType;
        if (!TryGetOffer(out int amount, out int price))
        {
            string table = m_purchaseConfig != null ? m_purchaseConfig.Name : "null config";
            Log.Warning($"[PurchaseBooster] No purchase entry configured for {type} in {table}.", this);
            return;
        }

        // Asked before the purchase so that a lack of coins leads to the shop. The popup isn't
        // closed here, and the player may return to it with more coins.
        if (!EconomyService.Instance.CanSpend(GameResourceType.Coin, price))
        {
            OpenShop();
            return;
        }

        var transaction = EconomyTransaction.For("buy_powerup", PaymentMethod.Coins).WithSourceId(ResourceNames.Of(type));
        Reward[] goods = [new(type, amount)];
        // A refused purchase leaves the popup open, without feedback or a closing method.
        if (!EconomyService.Instance.TryPurchase(GameResourceType.Coin, price, goods, transaction, out _)) return;
        m_purchaseFeedback?.Play();
        ExitPopup("action");
    }

    [Callable]
    void OpenShop()
    {
        // Stays set until the next opening, so the closing report tells of a visit to the shop
        // even if the popup is later closed in another way.
        m_shopOpened = true;
        if (UIController.Instance != null)
            UIController.Instance.ShowShopUI(true, ShopOpenSource.PurchaseBoosterPopup, commit: true);
    }

    /// <summary>
    /// The method must be set before Close, because OnClosed reads it both for the report and as
    /// the sign that the popup wasn't hidden from outside.
    /// </summary>
    void ExitPopup(string closeMethod)
    {
        m_closeMethod = closeMethod;
        Close();
    }
}
