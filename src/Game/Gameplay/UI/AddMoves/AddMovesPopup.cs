using System.Numerics;
using System.Text.Json;
using Core.Economy;
using Core.Events;
using Core.LiveOps;
using Core.Shop;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using DorvoBrumo.Ads;
using Engine.Animation;
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Widgets;
using Allowance = Core.Gameplay.UI.RewardedContinueAllowance;

namespace Core.Gameplay.UI;

/// <summary>
/// Out of balls: the player continues for coins, for a video or with an offer, or declines and loses the level. The screen that
/// warns of events at stake can carry a copy of it.
/// </summary>
public sealed class AddMovesPopup : Popup
{
    const string AmountVariable = "n";
    const string AdPlacement = "addmoves_continue";
    const int FallbackPrice = 900;
    const int FallbackMoveCount = 5;

    /// <summary>A player with this many wins in a row sees offers at the first failure of a level.</summary>
    const int OfferWinStreak = 3;

    [Authored] Text m_priceText = null!;
    [Authored] LocalizedText m_addMovesPrompt = null!;

    /// <summary>Says how near the win is, when only a few toys are left.</summary>
    [Authored] LocalizedText? m_toysLeftText;

    [Authored] int m_fewToys = 3;
    [Authored] Button m_actionButton = null!;
    [Authored] Button m_exitButton = null!;

    /// <summary>Hidden at once when a purchase with coins closes the popup.</summary>
    [Authored] List<SceneObject> m_purchaseExitHide = [];

    [Authored] GraphicAlphaAnimation? m_purchaseExitFade;

    /// <summary>For the first, second and every later continue of an attempt.</summary>
    [Authored] List<int> m_playOnPrices = [900, 1900, 3900];

    /// <summary>One for each tier.</summary>
    [Authored] List<int> m_addMoveCounts = [5, 10, 15, 20, 25, 30];

    /// <summary>The failure from which each tier applies; without any, every failure is a tier.</summary>
    [Authored] List<int> m_tierFirstFail = [1, 4, 8];

    /// <summary>The number of balls when there are no tiers.</summary>
    [Authored] IntVariable? m_failAddMoveCount;

    [Authored] IntVariable? m_currentLevelFailCount;

    /// <summary>One for each tier.</summary>
    [Authored] List<Sprite> m_addMoveIcons = [];

    [Authored] Image? m_movesIcon;
    [Authored] Animator? m_movesIconAnimator;
    [Authored] AddMovesBadgeUpgradeFX? m_movesBadgeUpgradeFx;

    /// <summary>At every showing, not only at the first of an attempt.</summary>
    [Authored] bool m_alwaysPlayBadgeUpgrade;

    [Authored] bool m_flyBadgeToCounterOnPurchase = true;

    [Authored] int m_rewardedMoveCount = 3;

    /// <summary>Without it this popup offers no video.</summary>
    [Authored] Button? m_rewardedContinueButton;

    [Authored] Text? m_rewardedUsesText;
    [Authored] SceneObject? m_rewardedUnlimitedRoot;
    [Authored] SceneObject? m_rewardedLimitedRoot;
    [Authored] LocalizedText? m_rewardedRewardText;

    [Authored] IntVariable? m_failCount;
    [Authored] IntVariable? m_rawWinStreak;

    /// <summary>A single card; it counts as an offer only when other code has activated it.</summary>
    [Authored] LevelEndOfferView? m_levelEndOfferView;

    /// <summary>Carries the carousel.</summary>
    [Authored] SceneObject? m_egoRoot;

    [Authored] Rect? m_egoPageParent;
    [Authored] SceneObject? m_egoPagePrefab;
    [Authored] List<EgoStyle> m_egoStyles = [];

    /// <summary>Anchored to the bottom of its parent.</summary>
    [Authored] Rect? m_holdHint;

    /// <summary>The content ends at the lower edge of the first, or of the second while the single card is shown.</summary>
    [Authored] Rect? m_holdHintPopupBottom, m_holdHintOfferBottom;

    /// <summary>Grows for the video button; if null, it doesn't.</summary>
    [Authored] Rect? m_popupBackground;

    /// <summary>What moves up with the background's top edge without being its child.</summary>
    [Authored] List<Rect> m_riseWithRewardedContinue = [];

    [Authored] float m_rewardedLayoutRise = 300;

    /// <summary>How far the taller popup moves down as a whole.</summary>
    [Authored] float m_rewardedLayoutDrop = 503.11f;

    /// <summary>Holds what moves by <see cref="m_offerPanelShift"/> while an offer is shown.</summary>
    [Authored] Rect? m_offerShiftPanel;

    [Authored] float m_offerPanelShift;

    readonly StagedExit m_purchaseExit = new();
    AddMovesOffers m_offers = null!;
    AddMovesLayout m_layout = null!;
    AddMovesPopupHoldToPeek? m_holdToPeek;

    /// <summary>The offer, fixed at the start of each showing.</summary>
    int m_currentPrice, m_currentAddMoveCount;

    /// <summary>The player's choice is final.</summary>
    bool m_resolved;

    bool m_inAnimationDone;
    bool m_rewardedInProgress;

    static int? PlayOnsThisAttempt => LevelController.Instance != null ? LevelController.Instance.AddMovesUsedThisAttempt : null;

    static int RewardedContinueLevel => LevelController.Instance != null ? LevelController.Instance.Level : 0;

    bool IsRewardedContinueShown => m_rewardedContinueButton != null && m_rewardedContinueButton.Owner.ActiveSelf;

    public bool TakesChoices => !m_resolved && !m_rewardedInProgress;

    bool HasEnoughCoins => EconomyService.Instance.CanSpend(GameResourceType.Coin, m_currentPrice);

    /// <summary>Failures at this level before this attempt.</summary>
    int? FailsOnThisLevel => m_currentLevelFailCount != null ? m_currentLevelFailCount.Value : null;

    Sprite? CurrentTierSprite => m_addMoveIcons.ElementAtOrDefault(MoveTierIndex(m_addMoveIcons.Count));

    Sprite? PreviousTierSprite => m_addMoveIcons.ElementAtOrDefault(MoveTierIndex(m_addMoveIcons.Count) - 1);

    /// <summary>The player's first failure ever, a level that was failed before, or a streak worth saving.</summary>
    bool IsMomentForOffers =>
        m_failCount == null || m_failCount.Value == 0 || FailsOnThisLevel >= 1
        || (m_rawWinStreak != null && m_rawWinStreak.Value >= OfferWinStreak);

    bool IsOnEventWarning
    {
        get
        {
            var warning = UIController.Instance != null ? UIController.Instance.EventWarningLoseUI.Existing : null;
            return warning != null && (Owner == warning || Owner.IsBelow(warning));
        }
    }

    public override void OnCreate()
    {
        m_actionButton.Clicked.Add(OnActionButtonClicked);
        m_exitButton.Clicked.Add(ExitPopup);
        if (m_rewardedContinueButton != null) m_rewardedContinueButton.Clicked.Add(OnRewardedContinueClicked);
        if (m_movesBadgeUpgradeFx != null) m_movesBadgeUpgradeFx.Landed += TryShowHoldHint;
        m_holdToPeek = Owner.GetBelow<AddMovesPopupHoldToPeek>(includeInactive: true);
        m_offers = new AddMovesOffers(Owner, m_egoRoot, m_egoPageParent, m_egoPagePrefab, m_egoStyles, m_levelEndOfferView);
        var videoButton = m_rewardedContinueButton != null ? m_rewardedContinueButton.Get<Rect>() : null;
        m_layout = new AddMovesLayout(m_popupBackground, videoButton, m_riseWithRewardedContinue, m_offerShiftPanel);
    }

    public override void OnDestroy()
    {
        if (m_movesBadgeUpgradeFx != null) m_movesBadgeUpgradeFx.Landed -= TryShowHoldHint;
    }

    public override void OnLateUpdate()
    {
        if (!m_resolved) m_offers.ReportInView();
    }

    /// <summary>Before the popup is shown, so that no text is ever formatted without its number.</summary>
    public void PrepareLocalizedVariables()
    {
        m_addMovesPrompt.SetVariable(AmountVariable, GetAddMoveCount());
        if (m_rewardedRewardText != null) m_rewardedRewardText.SetVariable(AmountVariable, m_rewardedMoveCount);
        if (m_levelEndOfferView != null) m_levelEndOfferView.SetMessageCount(GetAddMoveCount());
    }

    protected override void OnOpen()
    {
        m_resolved = false;
        (m_currentPrice, m_currentAddMoveCount) = (GetCurrentPrice(), GetAddMoveCount());
        Log.Message(
            $"[AddMoves] Show: price={m_currentPrice} (playOnsThisAttempt={PlayOnsThisAttempt ?? -1}), "
            + $"moves=+{m_currentAddMoveCount} (failsOnThisLevel={FailsOnThisLevel ?? -1}, "
            + $"band={MoveTierIndex(m_addMoveCounts.Count)})");
        m_priceText.Value = NumberFormat.Grouped(m_currentPrice);
        m_addMovesPrompt.SetVariable(AmountVariable, m_currentAddMoveCount);
        ShowToysLeft();
        DisarmPeek();
        RefreshMovesBadge();
        m_offers.Clear();
        if (!ShouldOfferRewardedContinue() && IsMomentForOffers && Egos.Enabled)
            m_offers.Show(m_currentAddMoveCount, CurrentTierSprite);
        RefreshRewardedContinue();
        m_layout.Reset();
        if (IsRewardedContinueShown) m_layout.MakeRoomForVideo(m_rewardedLayoutRise, m_rewardedLayoutDrop);
        if (m_offers.IsShown) m_layout.MakeRoomForOffer(m_offerPanelShift);
        ReportImpression();
    }

    protected override void OnClosed()
    {
        m_purchaseExit.Restore();
        m_offers.End();
    }

    [Callable]
    void OnAnimationGroupInCompleted()
    {
        m_inAnimationDone = true;
        TryShowHoldHint();
    }

    void ShowToysLeft()
    {
        if (m_toysLeftText == null) return;
        int toys = LevelController.Instance != null ? LevelController.Instance.LevelObstaclesLeft : 0;
        m_toysLeftText.SetVariable(AmountVariable, toys);
        m_toysLeftText.Owner.Parent!.SetActive(toys > 0 && toys <= m_fewToys);
    }

    /// <summary>Climbs with every continue of an attempt.</summary>
    public int GetCurrentPrice() =>
        m_playOnPrices.Count > 0 ? m_playOnPrices[Math.Min(PlayOnsThisAttempt ?? 0, m_playOnPrices.Count - 1)] : FallbackPrice;

    /// <summary>Grows with the failures at this level.</summary>
    public int GetAddMoveCount()
    {
        if (m_addMoveCounts.Count > 0) return m_addMoveCounts[MoveTierIndex(m_addMoveCounts.Count)];
        return m_failAddMoveCount != null ? m_failAddMoveCount.Value : FallbackMoveCount;
    }

    /// <param name="stepCount">The length of the list that the index is for.</param>
    int MoveTierIndex(int stepCount) => Math.Max(Math.Min(TierIndexForFail((FailsOnThisLevel ?? 0) + 1), stepCount - 1), 0);

    int TierIndexForFail(int failNumber) =>
        m_tierFirstFail.Count > 0 ? Math.Max(m_tierFirstFail.FindLastIndex(first => failNumber >= first), 0) : failNumber - 1;

    [Callable]
    public void OpenShop()
    {
        if (TakesChoices) ReportClick(PlayOnDecision.ToShop);
        ShowShop();
    }

    static void ShowShop()
    {
        if (UIController.Instance != null) UIController.Instance.ShowShopUI(true, ShopOpenSource.AddMovesPopup);
    }

    static void ResetWarnings() => EventWarningService.Instance.ResetChain();

    void OnActionButtonClicked()
    {
        if (!TakesChoices) return;
        ReportClick(PlayOnDecision.ContinueCoins, HasEnoughCoins);
        if (HasEnoughCoins && TryBuyWithCoins()) RunGuarded(ClosePurchasedAsync);
        else ShowShop();
    }

    bool TryBuyWithCoins()
    {
        // The flight starts first: it holds the counter, which would otherwise show the new balls at once.
        FlyBadgeToMoveCounter();
        var transaction =
            EconomyTransaction.For("add_moves", PaymentMethod.Coins).WithSourceId($"step_{PlayOnsThisAttempt ?? 0}");
        Reward[] moves = [new(GameResourceType.Moves, m_currentAddMoveCount)];
        if (!EconomyService.Instance.TryPurchase(GameResourceType.Coin, m_currentPrice, moves, transaction, out _))
        {
            RecallBadge();
            TryShowHoldHint();
            return false;
        }

        Resolve(EgoShowing.CloseContinueCoins);
        Service.EventManager.SendEvent(
            new MovesPurchasedEvent(m_currentAddMoveCount, MovesGrantSource.CoinPlayOn) { PaidCoinAmount = m_currentPrice });
        Log.Message(
            $"[AddMoves] Bought: paid={m_currentPrice}, granted=+{m_currentAddMoveCount}, "
            + $"playOnsThisAttempt now={PlayOnsThisAttempt ?? -1}");
        ResetWarnings();
        return true;
    }

    async Promise ClosePurchasedAsync()
    {
        if (await m_purchaseExit.PlayAsync(m_purchaseExitHide, m_purchaseExitFade)) CloseAtOnce();
    }

    /// <summary>Declines. Events that the loss would cost show their warning first.</summary>
    void ExitPopup()
    {
        if (!TakesChoices) return;
        Resolve(EgoShowing.CloseReplaced);
        ReportClick(PlayOnDecision.Decline);
        if (EventWarningService.Instance.TryShowNextShowableGroup(EventWarningSurface.Lose))
        {
            if (!EventWarningService.Instance.IsShowingSurface(Owner)) Close();
            return;
        }

        m_offers.SetCloseReason(EgoShowing.CloseClosed);
        Service.EventManager.SendEvent(new AddMovesFailedEvent());
        Close();
    }

    void Resolve(string closeReason)
    {
        m_resolved = true;
        m_offers.SetCloseReason(closeReason);
    }

    public static void DebugConsumeRewardedContinueUse() => Allowance.DebugConsume();

    public static void DebugResetRewardedContinueUses() => Allowance.DebugReset();

    public static bool ShouldOfferRewardedContinue() =>
        AddMovesRewardedFeature.Enabled && AddMovesRewardedFeature.IsUnlockedAt(RewardedContinueLevel)
        && AppLovinMaxService.Instance.RewardedEnabled
        && (AddMovesRewardedFeature.Unlimited || Allowance.UsesLeft > 0);

    static string DescribeAllowance(string name) =>
        AddMovesRewardedFeature.Unlimited ? "unlimited" : $"{name}={Allowance.UsesLeft ?? -1}/{Allowance.MaxUses}";

    static bool AttemptGoesOn(string? sessionId) =>
        LevelController.SessionId == sessionId && LevelController.Instance != null
        && LevelController.Instance.State is AttemptState.OutOfMoves or AttemptState.Playing or AttemptState.Settling;

    void RefreshRewardedContinue()
    {
        if (m_rewardedContinueButton == null) return;
        bool offered = ShouldOfferRewardedContinue(), unlimited = AddMovesRewardedFeature.Unlimited;
        if (m_rewardedRewardText != null) m_rewardedRewardText.SetVariable(AmountVariable, m_rewardedMoveCount);
        m_rewardedContinueButton.Owner.SetActive(offered);
        Log.Message(
            $"[AddMoves] Rewarded continue on {Owner.Name}: offered={offered} (enabled={AddMovesRewardedFeature.Enabled}, "
            + $"level={RewardedContinueLevel}/unlock={AddMovesRewardedFeature.UnlockLevel}, {DescribeAllowance("usesLeft")})");
        if (!offered) return;

        if (m_rewardedUnlimitedRoot != null) m_rewardedUnlimitedRoot.SetActive(unlimited);
        if (m_rewardedLimitedRoot != null) m_rewardedLimitedRoot.SetActive(!unlimited);
        if (m_rewardedUsesText == null) return;
        m_rewardedUsesText.Owner.SetActive(!unlimited);
        if (!unlimited) m_rewardedUsesText.Value = $"{Allowance.UsesLeft}/{Allowance.MaxUses}";
    }

    void OnRewardedContinueClicked()
    {
        if (!TakesChoices) return;
        ReportClick(PlayOnDecision.ContinueRewarded);
        if (UIController.Instance!.RequireRewardedAd(AdPlacement)) RunGuarded(ContinueByAdAsync);
    }

    async Promise ContinueByAdAsync()
    {
        string? sessionId = LevelController.SessionId;
        m_rewardedInProgress = true;
        var moves = new Reward(GameResourceType.Moves, m_rewardedMoveCount);
        bool earned = false;

        // The balls belong to the attempt, which goes on only when the cover is gone.
        await UIController.Instance!.WatchRewardedAdAsync(AdPlacement, [moves], () => earned = true);
        m_rewardedInProgress = false;
        if (!earned || !AttemptGoesOn(sessionId)) return;

        Allowance.Consume();

        // A late payment may have brought other balls during the video.
        bool hasGoneOn = m_resolved;
        if (!hasGoneOn) Resolve(EgoShowing.CloseContinueAd);
        LevelController.GrantBonusMoves(m_rewardedMoveCount, "rewarded", PaymentMethod.Ad);
        if (hasGoneOn) return;

        Service.EventManager.SendEvent(new MovesPurchasedEvent(m_rewardedMoveCount, MovesGrantSource.Rewarded)
        {
            RewardedUsesLeftAfter = Allowance.UsesLeftForAnalytics,
        });
        Log.Message($"[AddMoves] Rewarded continue: granted=+{m_rewardedMoveCount}, {DescribeAllowance("usesLeftAfter")}");
        ResetWarnings();
        Close();
    }

    public void ReportLevelEndOfferPress() => ReportClick(PlayOnDecision.ContinueIap);

    public void NotifyLevelEndOfferPurchased()
    {
        Resolve(EgoShowing.ClosePurchased);
        ResetWarnings();
    }

    /// <summary>Balls have arrived from a late payment, and the level goes on if it has been waiting for some.</summary>
    public static void ContinueWith(int moves)
    {
        if (LevelController.Instance == null || LevelController.Instance.State != AttemptState.OutOfMoves) return;
        foreach (var popup in Scenes.FindComponents<AddMovesPopup>())
        {
            popup.NotifyLevelEndOfferPurchased();
            popup.Close();
        }

        Service.EventManager.SendEvent(new MovesPurchasedEvent(moves, MovesGrantSource.LevelEndOffer));
    }

    static void ReportClick(PlayOnDecision decision, bool? hadEnoughCoins = null)
    {
        if (LevelController.Instance != null) LevelController.Instance.NotifyPlayOnClick(decision, hadEnoughCoins);
    }

    static List<string?> EventsAtStake() => [.. EventWarningService.Instance.CurrentEvents.Select(NameOf)];

    static string NameOf(string type) => JsonNamingPolicy.SnakeCaseLower.ConvertName(type);

    void ReportImpression()
    {
        if (LevelController.Instance == null) return;
        bool isWarning = IsOnEventWarning, forCoins = m_actionButton.Owner.ActiveSelf;
        LevelController.Instance.NotifyPlayOnImpression(new PlayOnOffer
        {
            Surface = isWarning ? PlayOnSurface.EventWarning : PlayOnSurface.AddMoves,
            WarningEvents = isWarning ? EventsAtStake() : null,
            CoinPrice = forCoins ? m_currentPrice : null,
            MovesOffered = forCoins ? m_currentAddMoveCount : null,
            CoinBalance = EconomyService.Instance.GetBalance(GameResourceType.Coin),
            RewardedOffered = IsRewardedContinueShown,
            RewardedUsesLeft = Allowance.UsesLeftForAnalytics,
            RewardedMovesOffered = IsRewardedContinueShown ? m_rewardedMoveCount : null,
            IapOfferShown = m_offers.IsShown,
            IapProductId = m_offers.ProductId,
            IapMovesOffered = m_offers.IsShown ? m_currentAddMoveCount : null,
        });
    }

    void RefreshMovesBadge()
    {
        if (m_movesIcon == null) return;
        m_movesIcon.Enabled = true;
        var (from, to) = (PreviousTierSprite, CurrentTierSprite);
        if (to == null) return;
        m_movesIcon.Sprite = to;
        if (from == null || from == to) return;

        bool isDue = m_alwaysPlayBadgeUpgrade || (PlayOnsThisAttempt ?? 0) == 0;
        if (isDue && m_movesBadgeUpgradeFx != null)
            m_movesBadgeUpgradeFx.Play(m_movesIcon, m_movesIconAnimator, from, to, AddedMovesSprite()).Forget();
        else Log.Message($"[AddMoves] Badge upgrade not played: fx={m_movesBadgeUpgradeFx != null}, firstShowOfAttempt={isDue}");
    }

    /// <summary>The icon of what this tier adds to the one below.</summary>
    Sprite? AddedMovesSprite()
    {
        int tier = MoveTierIndex(m_addMoveCounts.Count);
        if (tier == 0) return null;
        int added = m_addMoveCounts[tier] - m_addMoveCounts[tier - 1];
        var icon = m_addMoveIcons.ElementAtOrDefault(m_addMoveCounts.IndexOf(added));
        if (icon == null)
        {
            Log.Message(
                $"[AddMoves] No +{added} icon for the flying badge — it carries the +{m_addMoveCounts[tier]} icon instead. "
                + $"Add a +{added} entry to Add Move Counts/Icons to fix.");
        }

        return icon;
    }

    void FlyBadgeToMoveCounter()
    {
        if (m_movesBadgeUpgradeFx != null) m_movesBadgeUpgradeFx.Finish(notify: false);
        var flight = MovesIconFlightFX.Instance;
        if (!m_flyBadgeToCounterOnPurchase || m_movesIcon == null || flight == null) return;
        var icon = CurrentTierSprite != null ? CurrentTierSprite : m_movesIcon.Sprite;
        flight.Play(m_movesIcon, icon, MovesIconFlightSource.AddMoves).Forget();
    }

    /// <summary>Cancels the badge's flight after a refused purchase, so that nothing seems to arrive.</summary>
    void RecallBadge()
    {
        if (MovesIconFlightFX.Instance != null) MovesIconFlightFX.Instance.Stop();
        if (m_movesIcon != null) m_movesIcon.Enabled = true;
    }

    static float? BottomIn(Rect space, Rect? rect) =>
        rect != null ? space.Owner.ToLocal(rect.Owner.ToWorld(new Vector3(rect.Area.Min, 0))).Y : null;

    void DisarmPeek()
    {
        m_inAnimationDone = false;
        if (m_holdToPeek != null) m_holdToPeek.Enabled = false;
        if (m_holdHint != null) m_holdHint.Owner.SetActive(false);
    }

    void TryShowHoldHint()
    {
        if (!m_inAnimationDone || m_resolved || !IsActiveAndEnabled) return;
        if (m_movesBadgeUpgradeFx != null && m_movesBadgeUpgradeFx.IsFlying) return;
        if (m_holdToPeek != null) m_holdToPeek.Enabled = true;
        if (m_holdHint == null) return;
        CenterHoldHint(m_holdHint);
        m_holdHint.Owner.SetActive(true);
    }

    /// <summary>Midway between the content and the bottom of the screen.</summary>
    void CenterHoldHint(Rect hint)
    {
        var space = hint.Parent;
        if (space == null || ContentBottomIn(space) is not { } bottom) return;
        hint.AnchoredPosition = hint.AnchoredPosition with { Y = (bottom - space.Area.Y) / 2 };
    }

    float? ContentBottomIn(Rect space)
    {
        if (m_offers.IsCarouselShown)
            return m_offers.Pages.Min(page => BottomIn(space, page.Get<Rect>())) ?? BottomIn(space, Rect.Of(m_egoRoot));
        if (!m_offers.IsCardShown) return BottomIn(space, m_holdHintPopupBottom);
        return BottomIn(space, m_holdHintOfferBottom) ?? BottomIn(space, m_levelEndOfferView!.Get<Rect>());
    }

    /// <summary>The page template for the offers of one style.</summary>
    public sealed class EgoStyle
    {
        [Authored] public string Key { get; set; } = "";

        [Authored] public SceneObject Prefab { get; set; } = null!;
    }
}
