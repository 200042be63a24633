using Core.Analytics.Offers;
using Core.LiveOps.ChoiceOffers;
using Core.Shop.Data;
using Core.Texts;
using DorvoBrumo.Backend.Save;
using static Core.LiveOps.DynamicDorvoChoiceOffer.DynamicDorvoChoiceOfferModel;
using static Core.LiveOps.StatusText;
using SkinConfig = Core.LiveOps.DynamicDorvoChoiceOffer.DynamicDorvoChoiceOfferConfig;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>
/// The themed choice: each skin has a weekly sale window, in which offers start on the return to the menu. Its record stays on
/// the device.
/// </summary>
public sealed class DynamicDorvoChoiceOfferService()
    : ChoiceOfferService<DynamicDorvoChoiceOfferService, DynamicDorvoChoiceOfferState>(
        new("DynamicDorvoChoiceOffer", "Dynamic Dorvo Choice", "dynamic_dorvo_choice_offer", "ddco_",
            ShopOfferKind.DynamicDorvoChoice),
        ConfigFlags.NoSync)
{
    /// <summary>Ends the warnings about a skin in which no offer can start.</summary>
    public const string NoFallback = "there is no default to fall back to";

    [Authored] DynamicDorvoChoiceOfferTuningConfig? m_tuningConfig;

    readonly List<ScheduleEntry> m_schedule = [];

    /// <summary>For an offer that is ended because its skin is gone.</summary>
    bool m_settleWithoutCooldown;

    public override LiveOpsButtonId ButtonId => new("DynamicDorvoChoiceOffer", LiveOpsButtonGroup.PinnedOffer, 5);

    protected override bool IsSwitchedOn =>
        HasEvent || Variants.Exists(static skin => skin.IsSelectable && SkinConfig.IsArmOn(skin.Id));

    public override int UnlockLevel => SkinConfig.SkinUnlockLevel(VariantId);

    public override bool IsUnlocked => HasEvent || ScheduleEntries().Count > 0;

    public DynamicDorvoChoiceOfferWindow Window => EntryOf(VariantId).WindowAt(NowMs);

    public bool IsInWindow => Window.Contains(NowMs);

    public int WindowBuyCount => State.WindowBuyCount(Window);

    public bool WindowCapReached => SkinConfig.WindowMaxBuyCount(VariantId) is > 0 and var cap && WindowBuyCount >= cap;

    public override bool CanTriggerNow =>
        base.CanTriggerNow && Window.Fits(NowMs, DurationMs) && !WindowCapReached && CanStartSkin(NextVariantId);

    public bool CanShowNow => IsUnlocked && (NeedsAutoShow || CanTriggerNow);

    [Authored] public List<DynamicDorvoChoiceOfferVariant> Variants { get; private set; } = [];

    /// <summary>Empty if no skin is open to this player.</summary>
    public string ScheduledVariantId => ScheduledVariant(NowMs, ScheduleEntries()) ?? "";

    public string NextVariantId => DebugVariantOverride ?? ScheduledVariantId;

    /// <summary>The skin of the saved offer, else that of the next one. Its settings are the ones that apply.</summary>
    public string VariantId => HasEvent ? State.VariantId.Trim() : NextVariantId;

    public DynamicDorvoChoiceOfferVariant? CurrentVariant => FindVariant(VariantId);

    public bool IsCurrentSkinReady => IsSkinReady(VariantId);

    /// <summary>The skin of the next offer, whatever the schedule says.</summary>
    public string? DebugVariantOverride { get; private set; }

    public bool DebugSimulateSkinsMissing { get; private set; }

    public string DebugStatus =>
        (IsFeatureEnabled ? "" : "no skin in an A/B 'on' arm | ")
        + (PlayerLevel < UnlockLevel ? $"locked (lvl {PlayerLevel}/" : $"level ok (lvl {PlayerLevel}, unlock ")
        + $"{UnlockLevel} for '{VariantId}')"
        + DescribeSource(SkinConfig.HasDoc, m_tuningConfig != null)
        + (IsInWindow ? " | window OPEN" : " | window closed") + " | skin " + VariantId
        + (SkinStartBlocker(NextVariantId) is { } reason ? $" ({reason} — no offer can start)" : "")
        + (DebugVariantOverride != null ? $" (override {DebugVariantOverride})" : "")
        + (RecordStatus ?? " | no offer — " + DescribeWait());

    public string DebugWindow
    {
        get
        {
            var (id, window, cap) = (VariantId, Window, SkinConfig.WindowMaxBuyCount(VariantId));
            bool isLocal = SkinConfig.WindowLocalTime(id);
            Func<long, string> clock = isLocal ? FormatLocal : FormatUtc;
            string head = $"{SkinConfig.WindowStartDay(id)} {SkinConfig.WindowStartHour(id):00}:00 +{SkinConfig.WindowHours(id)}h "
                + $"({(isLocal ? "device local time" : "UTC")}) [skin {id}]";
            if (!IsInWindow) return $"closed — next opens {clock(window.StartMs)} | {head}";
            string room = WindowCapReached ? "cap reached — no more offers this window"
                : window.Fits(NowMs, SkinConfig.DurationMs(id)) ? "a full offer still fits" : "too late for a full offer";
            return $"OPEN until {clock(window.EndMs)} — {room} | "
                + $"bought {WindowBuyCount}/{(cap < 1 ? "∞" : cap)} this window | {head}";
        }
    }

    public string DebugSkins =>
        $"showing: {VariantId} | next: {NextVariantId} | scheduled: {SettingText.FirstNotBlank(ScheduledVariantId, "(none)")} | "
        + $"override: {DebugVariantOverride ?? "none"}\nvariants: "
        + (Variants.Count == 0 ? "(none — legacy references)" : string.Join(", ", Variants.Select(DescribeSkin)));

    protected override ChoiceOfferGoods NextGoods => SkinConfig.GetGoods(NextVariantId);

    protected override long DurationMs => SkinConfig.DurationMs(NextVariantId);

    protected override long CooldownMs => m_settleWithoutCooldown ? 0 : SkinConfig.CooldownMs(VariantId);

    protected override OfferCustomParams StartedCustom =>
        base.StartedCustom.Add("variant", VariantId).Add("window_buys", WindowBuyCount);

    public override void OnCreate()
    {
        SkinConfig.Tuning = m_tuningConfig;
        base.OnCreate();
    }

    /// <summary>Also what another skin sells.</summary>
    public override List<ShopReward> RewardsFor(string productId) =>
        base.RewardsFor(productId) is { Count: > 0 } own ? own : SkinConfig.FindRewardsForProduct(productId);

    /// <returns>Whether the screen should be shown now.</returns>
    public bool TryStartNow()
    {
        Tick();
        if (CanTriggerNow) StartOffer(DurationMs);
        return NeedsAutoShow;
    }

    public DynamicDorvoChoiceOfferVariant? FindVariant(string? id)
    {
        foreach (var skin in Variants)
        {
            if (DynamicDorvoChoiceOfferVariant.IdsEqual(skin.Id, id)) return skin;
        }

        return null;
    }

    /// <summary>The skins that are open to this player, in their order. The list is reused by the next call.</summary>
    public List<ScheduleEntry> ScheduleEntries()
    {
        m_schedule.Clear();
        foreach (var skin in Variants)
        {
            if (skin.IsSelectable && SkinConfig.IsArmOn(skin.Id) && PlayerLevel >= SkinConfig.SkinUnlockLevel(skin.Id))
                m_schedule.Add(EntryOf(skin.TrimmedId));
        }

        return m_schedule;
    }

    /// <summary>Asked for the button in every frame.</summary>
    public bool IsSkinReady(string? id) => PackOf(id) is { } key && LiveOpsAssetService.IsReady(key) && !DebugSimulateSkinsMissing;

    public bool CanStartSkin(string id) => SkinStartBlocker(id) == null;

    /// <summary>Why no offer can start in the skin; null if one can.</summary>
    public string? SkinStartBlocker(string id)
    {
        if (Variants.Count == 0) return "no variant list on the service asset";
        if (id.Length == 0) return "no enabled skin to schedule";
        string? reason = FindVariant(id) switch
        {
            null => "is not on the service's variant list",
            { Enabled: false } => "is disabled on the service asset",
            _ when !SkinConfig.IsArmOn(id) => $"is in the A/B 'off' arm ({SkinConfig.AbKey(id)})",
            _ when PlayerLevel < SkinConfig.SkinUnlockLevel(id) =>
                $"unlocks at level {SkinConfig.SkinUnlockLevel(id)} (player {PlayerLevel})",
            { HasButton: false } => "has no ButtonRef assigned",
            { HasCanvas: false } => "has no CanvasRef assigned",
            { HasResults: false } => "has no ResultsRef assigned",
            { OwnFeatureKey: null } => "has no FeatureKey — no pack to download",
            _ => IsSkinReady(id) ? null : "is not downloaded yet",
        };
        return reason != null ? $"skin '{id}' {reason}" : null;
    }

    /// <summary>For a tap on the button: tells the player if the skin's pack is missing.</summary>
    public bool CheckCurrentSkinReadyOrWarn()
    {
        if (PackOf(VariantId) is not { } key) Warn($"{SkinStartBlocker(VariantId)} — the popup cannot open.");
        else if (!DebugSimulateSkinsMissing) return LiveOpsAssetService.CheckReadyOrWarn(key);
        else if (UIController.Instance != null) UIController.Instance.ShowWarningText(Loc.Get("_noInternetInfo"));
        return false;
    }

    public override void Validate() => new DynamicDorvoChoiceOfferCheck(this).Run();

    public override void DebugResetEvent()
    {
        SkinConfig.Bundle.ClearCache();
        base.DebugResetEvent();
    }

    public void DebugSetVariantOverride(string? id)
    {
        DebugVariantOverride = SettingText.FirstNotBlank(id);
        if (DebugVariantOverride != null && SkinStartBlocker(DebugVariantOverride) is { } reason)
            Warn($"{reason} — no offer can start while it is the override ({NoFallback}).");
        LogInfo($"QA skin override → {DebugVariantOverride ?? "none"}; showing '{VariantId}', next offer '{NextVariantId}'.");
        RaiseChanged();
    }

    /// <summary>Steps through the enabled skins, and after the last back to the schedule.</summary>
    public void DebugCycleVariantOverride()
    {
        if (Variants.Count == 0) return;
        int start = DebugVariantOverride != null && FindVariant(DebugVariantOverride) is { } forced
            ? Variants.IndexOf(forced) + 1 : 0;
        DebugSetVariantOverride(Variants.Skip(start).FirstOrDefault(static skin => skin.Enabled)?.Id);
    }

    public void DebugSetSimulateSkinsMissing(bool on)
    {
        if (on == DebugSimulateSkinsMissing) return;
        DebugSimulateSkinsMissing = on;
        LogInfo($"QA simulate skins not downloaded → {(on ? "ON" : "off")}; showing '{VariantId}'.");
        RaiseChanged();
    }

    protected override void OnStateLoaded()
    {
        LeaveToOwner();
        base.OnStateLoaded();
        if (HasEvent && Variants.Count > 0 && CurrentVariant == null && !RecoverOrphanedOffer()) EndOrphanedOffer();
    }

    protected override void TickLifecycle()
    {
        base.TickLifecycle();
        m_settleWithoutCooldown = false;
        PrefetchSkin();
    }

    protected override void OnStarting(bool isManual)
    {
        var window = Window;
        OfferAnalytics.SendTriggerReceived(
            AnalyticsContext.WithOfferId(NextGoods.BuyAllProductId), isManual ? "manual" : "schedule",
            OfferCustomParams.Create()
                .Add("variant", NextVariantId).Add("level", PlayerLevel).Add("cooling_down", IsCoolingDown)
                .Add("in_window", IsInWindow).Add("window_start_ms", window.StartMs).Add("window_end_ms", window.EndMs));
        State.OwnerId = PlayerSaveService.OwnerId;
        State.VariantId = NextVariantId;
        State.WindowStartMs = IsInWindow ? window.StartMs : 0;
    }

    protected override OfferCustomParams PurchasedCustom(string productId) =>
        base.PurchasedCustom(productId).Add("window_buys", State.WindowBuys);

    protected override string? DebugTriggerRefusal() => !IsUnlocked || !HasSellableContent
        ? $"cannot trigger: A/B arm {(IsFeatureEnabled ? "on" : "off")}, unlocked {IsUnlocked}, sellable {HasSellableContent}."
        : SkinStartBlocker(NextVariantId) is { } reason ? $"cannot trigger: {reason} ({NoFallback})." : null;

    static ScheduleEntry EntryOf(string id) => new(
        id, SkinConfig.WindowStartDay(id), SkinConfig.WindowStartHour(id), SkinConfig.WindowMs(id),
        SkinConfig.WindowLocalTime(id) ? FixedPeriodSchedule.LocalUtcOffsetMs(NowMs) : 0);

    /// <summary>The record stays on the device, but isn't for another account.</summary>
    void LeaveToOwner()
    {
        string player = PlayerSaveService.OwnerId;
        if (State.OwnerId == player) return;
        if (State.OwnerId.Length > 0) State = new DynamicDorvoChoiceOfferState();
        State.OwnerId = player;
        Save();
    }

    /// <summary>An offer whose skin this build lacks goes on in one that sells the same Buy All.</summary>
    bool RecoverOrphanedOffer()
    {
        string buyAll = State.BuyAllProductId.Trim();
        if (Variants.Find(skin => skin.IsSelectable && SkinConfig.GetGoods(skin.Id).BuyAllProductId == buyAll) is not { } heir)
            return false;
        LogInfo($"the offer on record wears skin '{VariantId}', which this build has no entry for — "
            + $"adopting skin '{heir.TrimmedId}', which sells the same Buy All SKU.");
        State.VariantId = heir.TrimmedId;
        Save();
        return true;
    }

    void EndOrphanedOffer()
    {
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
            State.EndMs = NowMs;
            m_settleWithoutCooldown = true;
            Save();
        }
    }

    string? PackOf(string? id) => FindVariant(id) is { Enabled: true } skin ? skin.OwnFeatureKey : null;

    /// <summary>Asking for a missing pack starts its download.</summary>
    void PrefetchSkin()
    {
        if (IsUnlocked && PackOf(NextVariantId) is { } key) LiveOpsAssetService.IsReady(key);
    }

    void LogInfo(string message) => Log.Message($"{Kind.LogTag} {message}");

    string DescribeWait()
    {
        if (!IsInWindow) return "waiting for the window";
        if (CanTriggerNow) return "one starts on the next menu visit";
        if (WindowCapReached) return $"window cap reached ({WindowBuyCount}/{SkinConfig.WindowMaxBuyCount(VariantId)} bought)";
        return SkinStartBlocker(NextVariantId) ?? "the window is open but a full offer no longer fits (or the session phase holds)";
    }

    string DescribeSkin(DynamicDorvoChoiceOfferVariant skin)
    {
        string id = skin.TrimmedId;
        if (!skin.Enabled) return id + " (DISABLED — wired, not on the schedule)";
        return $"{id} [unlock {SkinConfig.SkinUnlockLevel(id)}]"
            + (SkinConfig.AbKey(id) is { } key
                ? $" [A/B {key}: {(SkinConfig.IsArmOn(id) ? "on" : "OFF — not scheduled")}]" : " [no A/B key]")
            + (skin.HasButton && skin.HasCanvas ? "" : " (incomplete)")
            + (skin.OwnFeatureKey is { } pack ? $" [own pack {pack}: " : " [base pack: ")
            + (IsSkinReady(id) ? "ready]" : "NOT cached]");
    }
}
