/*
 * Fits the offer lifecycle of the base class to skins that each have their own goods, times and
 * weekly window. NextVariantId picks the goods and duration of an offer about to start, VariantId
 * the window, cap and cooldown; without an offer on record both are the same skin. TryStartNow
 * ticks, starts an offer if CanTriggerNow allows it, and OnStarting writes the skin and window
 * into the state. If a loaded offer wears a skin that isn't on the list, it moves to one with the
 * same Buy All product, or else is ended.
 */
using Core.Analytics.Offers;
using Core.LiveOps.ChoiceOffers;
using Core.Shop.Data;
using SkinConfig = Core.LiveOps.DynamicDorvoChoiceOffer.DynamicDorvoChoiceOfferConfig;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>
/// The themed choice: each skin has a weekly sale window, in which offers start on the return to the menu. Its record stays on
/// the device.
/// </summary>
public sealed partial class DynamicDorvoChoiceOfferService()
    : ChoiceOfferService<DynamicDorvoChoiceOfferService, DynamicDorvoChoiceOfferState>(
        new("DynamicDorvoChoiceOffer", "Dynamic Dorvo Choice", "dynamic_dorvo_choice_offer", "ddco_",
            ShopOfferKind.DynamicDorvoChoice),
        ConfigFlags.NoSync)
{
    [Authored] DynamicDorvoChoiceOfferTuningConfig? m_tuningConfig;

    /// <summary>For an offer that is ended because its skin is gone.</summary>
    bool m_settleWithoutCooldown;

    public override LiveOpsButtonId ButtonId => new("DynamicDorvoChoiceOffer", LiveOpsButtonGroup.PinnedOffer, 5);

    /// <summary>
    /// HasEvent comes first, so an offer on record stays enabled after its skin's arm is switched
    /// off. The player's level is left to IsUnlocked.
    /// </summary>
    public override bool IsFeatureEnabled =>
        HasEvent || Variants.Exists(static skin => skin.IsSelectable && SkinConfig.IsArmOn(skin.Id));

    public override int UnlockLevel => SkinConfig.SkinUnlockLevel(VariantId);

    public override bool IsUnlocked => HasEvent || ScheduleEntries().Count > 0;

    /// <summary>
    /// Worked out anew at each read, so two reads can fall on either side of a window's edge.
    /// </summary>
    public DynamicDorvoChoiceOfferWindow Window => EntryOf(VariantId).WindowAt(NowMs);

    public bool IsInWindow => Window.Contains(NowMs);

    public int WindowBuyCount => State.WindowBuyCount(Window);

    /// <summary>
    /// A cap below 1 sets no limit: the pattern fails and the result is false, whatever was bought.
    /// With a cap of 2 it turns true at the second purchase.
    /// </summary>
    public bool WindowCapReached => SkinConfig.WindowMaxBuyCount(VariantId) is > 0 and var cap && WindowBuyCount >= cap;

    /// <summary>
    /// The whole duration has to fit, so a two-hour offer doesn't start with 90 minutes of the
    /// window left.
    /// </summary>
    public override bool CanTriggerNow =>
        base.CanTriggerNow && Window.Fits(NowMs, DurationMs) && !WindowCapReached && CanStartSkin(NextVariantId);

    public bool CanShowNow => IsUnlocked && (NeedsAutoShow || CanTriggerNow);

    protected override ChoiceOfferGoods NextGoods => SkinConfig.GetGoods(NextVariantId);

    protected override long DurationMs => SkinConfig.DurationMs(NextVariantId);

    /// <summary>
    /// Read for the skin on record, since that is the offer whose end starts the cooldown.
    /// </summary>
    protected override long CooldownMs => m_settleWithoutCooldown ? 0 : SkinConfig.CooldownMs(VariantId);

    /// <summary>The next skin may have another one than the last.</summary>
    protected override long LongestCooldownMs
    {
        get
        {
            // Disabled skins count as well, and an empty list gives 0.
            long longest = 0;
            foreach (var skin in Variants) longest = Math.Max(longest, SkinConfig.CooldownMs(skin.Id));
            return longest;
        }
    }

    protected override OfferCustomParams StartedCustom =>
        base.StartedCustom.Add("variant", VariantId).Add("window_buys", WindowBuyCount);

    public override void OnCreate()
    {
        // Set before the base runs, so that settings read during its creation already find the
        // tuning.
        SkinConfig.Tuning = m_tuningConfig;
        base.OnCreate();
    }

    /// <returns>Whether the screen should be shown now.</returns>
    public bool TryStartNow()
    {
        // The lifecycle is brought up to date before the start is decided. The result can be true
        // without a new start, when an earlier offer still waits to be shown.
        Tick();
        if (CanTriggerNow) StartOffer(DurationMs);
        return NeedsAutoShow;
    }

    protected override void OnStateLoaded()
    {
        base.OnStateLoaded();
        // With an empty list every skin would look lost, so the offer is then left alone. Ending
        // it is the last resort, after no heir was found.
        if (HasEvent && Variants.Count > 0 && CurrentVariant == null && !RecoverOrphanedOffer()) EndOrphanedOffer();
    }

    protected override void TickLifecycle()
    {
        base.TickLifecycle();
        // Cleared only after the base tick, so that an orphaned offer settled in it reads a
        // cooldown of 0. Later offers get their normal cooldown.
        m_settleWithoutCooldown = false;
        PrefetchSkin();
    }

    protected override void OnStarting(bool isManual)
    {
        // One copy serves both the report and the record, so their start times agree. An offer
        // started outside the window is recorded with a window start of 0.
        var window = Window;
        OfferAnalytics.SendTriggerReceived(
            AnalyticsContext.WithOfferId(NextGoods.BuyAllProductId), isManual ? "manual" : "schedule",
            OfferCustomParams.Create()
                .Add("variant", NextVariantId).Add("level", PlayerLevel).Add("cooling_down", IsCoolingDown)
                .Add("in_window", IsInWindow).Add("window_start_ms", window.StartMs).Add("window_end_ms", window.EndMs));
        (State.VariantId, State.WindowStartMs) = (NextVariantId, IsInWindow ? window.StartMs : 0);
    }

    protected override List<ShopReward> ConfiguredRewardsFor(string productId) => SkinConfig.FindRewardsForProduct(productId);

    protected override OfferCustomParams PurchasedCustom(string productId) =>
        base.PurchasedCustom(productId).Add("window_buys", State.WindowBuys);

    /// <summary>An offer whose skin this build lacks goes on in one that sells the same Buy All.</summary>
    bool RecoverOrphanedOffer()
    {
        string buyAll = State.BuyAllProductId.Trim();
        // The first match in list order wins. Its arm and the player's level aren't asked, because
        // the offer was already given.
        if (Variants.Find(skin => skin.IsSelectable && SkinConfig.GetGoods(skin.Id).BuyAllProductId == buyAll) is not { } heir)
            return false;
        LogInfo($"the offer on record wears skin '{VariantId}', which this build has no entry for — "
            + $"adopting skin '{heir.TrimmedId}', which sells the same Buy All SKU.");
        // Only the skin changes; the end time and the products on record stay as they were.
        State.VariantId = heir.TrimmedId;
        Save();
        return true;
    }

    void EndOrphanedOffer()
    {
        // A bought offer that still waits for its reveal is released by dropping the reveal,
        // without touching its end time. One that is still running is ended by moving its end to
        // now.
        if (Purchased && HasPendingReveal)
        {
            Warn($"the bought offer on record wears skin '{VariantId}', which this build has no entry for and no skin sells its "
                + "Buy All SKU — dropping its reward reveal (the rewards were granted at purchase) so the offer can clear.");
            State.RevealPending = false;
            Save();
        }
        else if (HasActiveEvent)
        {
            Warn($"the offer on record wears skin '{VariantId}', which this build has no entry for — ending it now.");
            (State.EndMs, m_settleWithoutCooldown) = (NowMs, true);
            Save();
        }
    }
}
