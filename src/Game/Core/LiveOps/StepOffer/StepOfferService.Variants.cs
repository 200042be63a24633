/*
 * Chooses between the classic and the daily ad variant and finds the time window of each.
 * TryResolveVariant decides from the debug override, the remote switch, the payer check and
 * whether the ad variant was seen; an offer on record overrides that choice through ActiveVariant.
 * Each variant has its own schedule, cached until ForgetSchedules, and its own record of the last
 * completed window. CanJoin combines the two to tell whether a new offer may start.
 */
using DorvoBrumo.Ads;
using DorvoBrumo.IAP;

namespace Core.LiveOps.StepOffer;

/// <summary>Which variant a player gets, and when its windows are open.</summary>
public sealed partial class StepOfferService
{
    const string AdVariantSeenKey = "step_offer_ad_variant_seen";

    /// <summary>
    /// Kept apart by variant, so a window completed in one does not count as completed in the
    /// other.
    /// </summary>
    static readonly LastWindow s_lastWindow = new("step_offer_last_completed_id", "so_"),
        s_lastAdWindow = new("step_offer_ad_last_completed_id", "soad_");

    /// <summary>
    /// Null means that the schedule is fetched again on next use.
    /// </summary>
    IProgressOfferSchedule? m_schedule, m_adSchedule;

    /// <summary>Cached, since it is asked for in every frame between a finished offer and the end of its window.</summary>
    (StepOfferVariant Variant, long StartMs, string? Id) m_windowId;

    public bool IsPayer => IAPService.Instance.HasEverPurchased;

    public bool IsIaaSegment => SegmentationService.Instance.UserCampaignType == "iaa";

    public bool IsIaaPayer => IsPayer && IsIaaSegment;

    public bool HasSeenAdVariant { get; private set; }

    /// <summary>
    /// Falls back to Classic when the player gets no variant at all, so check HasResolvedVariant to
    /// tell the two cases apart.
    /// </summary>
    public StepOfferVariant ResolvedVariant => TryResolveVariant(out var variant) ? variant : StepOfferVariant.Classic;

    public bool HasResolvedVariant => TryResolveVariant(out _);

    /// <summary>An offer on record keeps its variant, whatever the player would get now.</summary>
    public StepOfferVariant ActiveVariant => State.HasEvent ? State.Variant : ResolvedVariant;

    public bool IsDailyAdVariant => ActiveVariant == StepOfferVariant.DailyAd;

    public bool IsVariantDetermined => State.HasEvent || HasResolvedVariant;

    /// <summary>
    /// A debug variant of 0 or more lifts the suppression, as it also does in TryResolveVariant.
    /// </summary>
    public bool IsPayerSuppressed => StepOfferConfig.DebugVariant < 0 && IsIaaPayer;

    /// <summary>
    /// What remains once payers are excluded is a player who has seen the ad variant while it is
    /// switched off.
    /// </summary>
    public bool IsClassicSuppressed => !HasResolvedVariant && !IsPayerSuppressed;

    public bool IsScheduleWindowOpen => CurrentWindow(ActiveVariant).Active;

    public long NextWindowStartMs => CurrentWindow(ActiveVariant).NextStartMs;

    public string LastCompletedEventId => LastWindowOf(ActiveVariant).Id;

    /// <summary>
    /// Also true for a player with no variant, since there is then no window to join.
    /// </summary>
    public bool IsWaitingForNextStart =>
        !HasActiveEvent && !HasUnseenResults && !(TryResolveVariant(out var variant) && CanJoin(variant, CurrentWindow(variant)));

    /// <summary>A remote window may have arrived meanwhile.</summary>
    public override void OnFocus(bool hasFocus)
    {
        if (hasFocus) ForgetSchedules();
        base.OnFocus(hasFocus);
    }

    /// <summary>A player who has seen the ladder of videos is never moved back to the classic one.</summary>
    public void MarkAdVariantSeen()
    {
        // The first check keeps repeated calls from writing the save to disk each time.
        if (!HasSeenAdVariant && IsFeatureEnabled && State.HasEvent && IsDailyAdVariant) SetAdVariantSeen(true);
    }

    static LastWindow LastWindowOf(StepOfferVariant variant) => variant == StepOfferVariant.DailyAd ? s_lastAdWindow : s_lastWindow;

    /// <summary>
    /// The variant is set even when the result is false. A debug value of 0 or more decides alone:
    /// DailyAd's number gives the ad variant and any other the classic one.
    /// </summary>
    bool TryResolveVariant(out StepOfferVariant variant)
    {
        int forced = StepOfferConfig.DebugVariant;
        bool isDaily = forced >= 0 ? forced == (int)StepOfferVariant.DailyAd : StepOfferConfig.AdVariantEnabled;
        variant = isDaily ? StepOfferVariant.DailyAd : StepOfferVariant.Classic;
        // Without an override, an Iaa payer gets nothing, and a player who has seen the ad variant
        // can get just that one.
        return forced >= 0 || (!IsIaaPayer && (isDaily || !HasSeenAdVariant));
    }

    void SetAdVariantSeen(bool isSeen)
    {
        HasSeenAdVariant = isSeen;
        Config.Set(AdVariantSeenKey, isSeen, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }

    IProgressOfferSchedule ScheduleFor(StepOfferVariant variant) => variant == StepOfferVariant.DailyAd
        ? m_adSchedule ??= StepOfferConfig.GetAdSchedule()
        : m_schedule ??= StepOfferConfig.GetSchedule();

    void ForgetSchedules() => m_schedule = m_adSchedule = null;

    ProgressOfferWindow CurrentWindow(StepOfferVariant variant) => ScheduleFor(variant).Resolve(NowMs);

    /// <summary>
    /// A window that is open but already completed can't be joined again.
    /// </summary>
    bool CanJoin(StepOfferVariant variant, ProgressOfferWindow window) =>
        window.Active && !LastWindowOf(variant).Covers(window);

    /// <summary>
    /// The id is the variant's prefix and the window's start, so a start of 5000 gives so_5000 or
    /// soad_5000. The string is rebuilt only when the variant or the start changes.
    /// </summary>
    string ScheduledWindowId(StepOfferVariant variant, ProgressOfferWindow window)
    {
        if (m_windowId.Id == null || m_windowId.Variant != variant || m_windowId.StartMs != window.StartMs)
            m_windowId = (variant, window.StartMs, $"{(variant == StepOfferVariant.DailyAd ? "soad_" : "so_")}{window.StartMs}");
        return m_windowId.Id;
    }

    /// <summary>
    /// Uses the saved window start if there is one. Otherwise it resolves the window around the
    /// offer's own start and accepts it only if its id equals EventId; if the schedule no longer
    /// yields that window, StartMs stands in.
    /// </summary>
    long RunWindowStartMs()
    {
        if (State.WindowStartMs > 0) return State.WindowStartMs;
        var window = ScheduleFor(State.Variant).Resolve(StartMs);
        return ScheduledWindowId(State.Variant, window) == EventId ? window.StartMs : StartMs;
    }
}
