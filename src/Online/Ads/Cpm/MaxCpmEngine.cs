/*
 * Runs a loop around Refill for each format: load results, closed ads, timers and regained focus
 * lead there. Refill returns at once while an ad is showing or a slot is loading; otherwise
 * ChooseSlot picks an empty slot, the policy names a floor or keeps it empty, and Load or Park
 * follows. The SDK answers through OnLoaded and OnLoadFailed, TryTake hands out the best ad, and
 * OnFinished frees its slot. These methods share the slots and cursor in AdFormat. Nothing loads
 * before Start, and MeasureFirstInterstitial must precede it for the timeout to be scheduled.
 */
using System.Globalization;

namespace DorvoBrumo.Ads;

/// <summary>
/// Keeps interstitials and rewarded ads in stock. Each format has a list of slots, one ad unit each, which are loaded one at a
/// time at the price floors that a script chooses; a show gets the best ad that is ready. Main thread only.
/// </summary>
public sealed class MaxCpmEngine
{
    /// <summary>The parameter of an ad unit that carries its floor.</summary>
    public const string FloorKey = "jC7Fp";

    /// <summary>
    /// The wait after a no-fill under a floor. It does not grow, because the slot's trial number
    /// moves on instead.
    /// </summary>
    const double FloorRetrySeconds = 1;
    /// <summary>
    /// Caps the doubling wait after other failures, which runs 1, 2, 4, 8, 8 seconds.
    /// </summary>
    const double MaxRetrySeconds = 8;
    /// <summary>
    /// Used when the policy keeps a slot empty without naming a wait.
    /// </summary>
    const double DefaultKeepEmptySeconds = 10;
    const double MaxKeepEmptySeconds = 600;
    /// <summary>
    /// A load without an answer for longer than this counts as lost and may be issued again.
    /// </summary>
    const double StuckLoadReissueSeconds = 20;
    const double MeasureTimeoutSeconds = 15;

    readonly IAdSdk m_sdk;
    readonly Func<double> m_now;
    readonly Action<double, Action> m_schedule;
    readonly Action<Exception>? m_logException;
    readonly Action<string, string>? m_trace;
    readonly CpmPolicy m_policy;

    /// <summary>In the order of <see cref="AdKind"/>.</summary>
    readonly AdFormat[] m_formats;

    /// <summary>
    /// False before Start and after Stop. Refill and Nudge check it, so a result or timer that
    /// arrives after Stop starts no load.
    /// </summary>
    bool m_active;

    /// <summary>Called with the eCPM, network and unit of the first interstitial that was loaded without a floor.</summary>
    Action<double, string, string>? m_reportFirstEcpm;

    /// <summary>
    /// While true, only interstitial slot 0 may load, and the policy is not asked for its floor.
    /// The first answer for that slot clears it, or else the timeout.
    /// </summary>
    bool m_holdForFirstLoad;

    /// <param name="sdk">Only the mediation SDK takes floors and other parameters.</param>
    /// <param name="now">Seconds on a clock that never goes back.</param>
    /// <param name="noScriptSource">What <see cref="ScriptSource"/> says when no script is used.</param>
    public MaxCpmEngine(
        Func<LaunchScopedJsRuntime?>? runtime, bool useScript, Func<object?>? buildContext, string? interstitialUnit,
        string? rewardedUnit, IAdSdk sdk, Func<double> now, Action<double, Action> schedule,
        Action<Exception>? logException = null, Action<string, string>? trace = null, string noScriptSource = "disabled")
    {
        (m_sdk, m_now, m_schedule, m_logException, m_trace) = (sdk, now, schedule, logException, trace);
        // Format(kind) uses the enum value as an index, so the order here must match AdKind.
        m_formats =
        [
            new(AdKind.Interstitial, "intrSlots", "intrDynFlr", interstitialUnit),
            new(AdKind.Rewarded, "rwdSlots", "rwdDynFlr", rewardedUnit),
        ];
        // Built last: it works on the same m_formats array as the engine, and its Trace callback
        // needs m_trace, which is assigned above.
        m_policy = new CpmPolicy(m_formats, useScript, runtime, buildContext, noScriptSource, Trace);
    }

    public string Variant => m_policy.Variant;

    public string ScriptSource => m_policy.ScriptSource;

    /// <inheritdoc cref="CpmPolicy.FallbackReason"/>
    public string FallbackReason => m_policy.FallbackReason;

    /// <inheritdoc cref="CpmPolicy.ValidateScript"/>
    public static string ValidateScript(Jint.Engine script) => CpmPolicy.ValidateScript(script);

    public void EnsurePolicyResolved() => m_policy.EnsureResolved();

    /// <inheritdoc cref="CpmPolicy.PinToPrimaryUnitUnfloored"/>
    public string? PinToPrimaryUnitUnfloored() => m_policy.PinToPrimaryUnitUnfloored();

    public List<string> ControlledUnits() => m_policy.ControlledUnits();

    public void Start()
    {
        m_active = true;
        // Comes before the loop, which asks the policy which slots it controls.
        EnsurePolicyResolved();
        foreach (var format in m_formats)
        {
            format.Journey = new CpmJourney(m_now());
            // Turns off the SDK's own retries for these units, so that a failed load is reported
            // here and Backoff alone decides when to try again.
            foreach (var slot in format.Slots.Where(slot => m_policy.IsControlled(format, slot)))
                TrySetParameter(format, slot.AdUnit, "disable_auto_retries", "true");
        }

        Trace("START", $"{m_policy.Describe()} inter_units=[{Units(AdKind.Interstitial)}] rwd_units=[{Units(AdKind.Rewarded)}]");
        foreach (var format in m_formats) Refill(format);
        // If the answer for slot 0 never comes, this timer lifts the hold; without it the other
        // interstitial slots would stay barred.
        if (m_holdForFirstLoad && Format(AdKind.Interstitial).Slots.Count > 0)
            m_schedule(MeasureTimeoutSeconds, EndMeasurementOnTimeout);

        string Units(AdKind kind) => string.Join(',', Format(kind).Slots.Select(slot => slot.AdUnit));
    }

    /// <summary>Stops loading; callbacks and queries still work.</summary>
    public void Stop() => m_active = false;

    /// <summary>Until the first interstitial slot has an answer, it loads alone and without a floor.</summary>
    public void MeasureFirstInterstitial(Action<double, string, string> report) =>
        (m_reportFirstEcpm, m_holdForFirstLoad) = (report, true);

    public bool Owns(AdKind kind, string? unit) => Format(kind).Find(unit) != null;

    /// <summary>
    /// Such as "show|0:Sh|1:Ld3|2:Bk4": each slot's state, with the seconds that it has loaded or still has to wait.
    /// </summary>
    public string Describe(AdKind kind)
    {
        double now = m_now();
        var format = Format(kind);
        string slots = string.Join('|', format.Slots.Select(slot => $"{slot.Index}:{StateOf(slot)}"));
        return format.ShowingUnit != null ? "show|" + slots : slots;

        // The first match counts. A load that began 3.9 seconds ago gives Ld3; an empty slot gives
        // Pk or Bk only while its retry time lies ahead, and Id once it is due.
        string StateOf(AdSlot slot) => slot.State switch
        {
            AdSlotState.Showing => "Sh",
            AdSlotState.Ready => "Rd",
            AdSlotState.Loading => $"Ld{Seconds(now - slot.LoadStartedAt)}",
            _ when slot.RetryAt > now => $"{(slot.ParkedKeepEmpty ? "Pk" : "Bk")}{Seconds(slot.RetryAt - now)}",
            _ => "Id",
        };

        static int Seconds(double span) => (int)Math.Min(span, 999);
    }

    public void Refill(AdKind kind) => Refill(Format(kind));

    public void RefillAfterFocus() => RefillBypassingBackoff("focus");

    public void RefillAfterReachability() => RefillBypassingBackoff("reachability");

    /// <param name="revenue">Dollars for one impression.</param>
    public void OnLoaded(AdKind kind, string? unit, double revenue, string? precision, string? network)
    {
        var format = Format(kind);
        if (format.Find(unit) is not { } slot) return;
        // The SDK reports dollars for one impression and floors are per thousand: 0.012 becomes
        // 12. A negative revenue becomes 0, which means no known price.
        double ecpm = Math.Max(0, revenue) * 1000;
        // An ad without a price is not counted, since nothing shows that it broke the floor. With
        // a floor of 15, a load at 12 counts.
        if (ecpm > 0 && slot.FloorRequested && ecpm < slot.FloorEcpm) format.Journey.FloorViolations++;
        (slot.Precision, slot.Network, slot.LoadedEcpm) = (precision ?? "", network ?? "", ecpm);
        (slot.State, slot.RetryAt, slot.Failures) = (AdSlotState.Ready, 0, 0);
        format.Journey.Loads++;
        string detail = $"ecpm={AdText.SixDecimals(ecpm)} precision={slot.Precision}";
        format.Journey.Add(m_now(), slot.Index, "loaded", detail);
        Trace("LOADED", format, unit, $"{detail} network={AdText.Cut(slot.Network, 48)}");
        // Runs after slot.Network is set, because the report passes it on, and before Refill,
        // because it lifts the hold that bars the other slots.
        OnBaseUnitResult(format, slot, revenue);
        Refill(format);
    }

    /// <param name="unit">Without one, the load that is under way is meant.</param>
    public void OnLoadFailed(AdKind kind, string? unit, int code, string? error)
    {
        var format = Format(kind);
        // Refill starts no load while another slot of the format is loading, so a failure without
        // a unit can be matched to the slot in that state.
        var slot = string.IsNullOrEmpty(unit) ? format.Slots.Find(each => each.State == AdSlotState.Loading) : format.Find(unit);
        if (slot == null) return;
        // A failure for a slot marked ready counts only if the SDK does not confirm the ad. If it
        // does, the failure is ignored and the ad is kept. An SDK that fails to answer does not
        // confirm.
        bool isInvalidated = slot.State == AdSlotState.Ready && AskSdk(format, slot) != true;
        if (isInvalidated) Trace("READY_INVALIDATED", format, slot.AdUnit, $"code={code}");
        else if (slot.State == AdSlotState.Loading) OnBaseUnitResult(format, slot, 0);
        else return;
        Backoff(format, slot, code, error);
    }

    /// <summary>If no ad is ready, also restarts loads that are due or lost.</summary>
    public bool IsReady(AdKind kind)
    {
        var format = Format(kind);
        // Aligns the slots with the SDK first, so that an ad whose callback has not come is found
        // too.
        AdoptSdkReady(format);
        if (FindBest(format) != null) return true;
        Nudge(format);
        return false;
    }

    /// <summary>0 if nothing is ready.</summary>
    public double BestEcpm(AdKind kind) =>
        Format(kind).Slots.Where(slot => slot.State == AdSlotState.Ready).Select(slot => slot.LoadedEcpm).DefaultIfEmpty().Max();

    /// <returns>The unit to show; null if no ad is ready.</returns>
    public string? TryTake(AdKind kind)
    {
        var format = Format(kind);
        AdoptSdkReady(format);
        if (FindBest(format) is not { } slot)
        {
            Trace("TAKE_NONE", "format=" + format.Name);
            Refill(format);
            return null;
        }

        Trace("TAKE", format, slot.AdUnit, $"ecpm={AdText.SixDecimals(slot.LoadedEcpm)} precision={slot.Precision}");
        (slot.State, slot.CreativeId) = (AdSlotState.Showing, "");
        // Must come before the next line, which replaces the journey whose counts are copied here.
        // CreativeId was blanked above so that OnDisplayed can fill it in.
        format.PendingImpression = Snapshot(format, slot);
        format.Journey = new CpmJourney(m_now());
        // Setting ShowingUnit blocks Refill and Nudge for this format until OnFinished clears it.
        return format.ShowingUnit = slot.AdUnit;
    }

    public void OnDisplayed(AdKind kind, string? unit, string? creativeId)
    {
        var format = Format(kind);
        if (format.Find(unit) is not { } slot) return;
        // A callback that does not fit the current show is only traced, so it cannot mark a second
        // slot as showing.
        if (format.ShowingUnit == null) Trace("DISPLAYED_ORPHAN", format, unit);
        else if (format.ShowingUnit != unit) Trace("DISPLAYED_MISMATCH", format, unit, "showing=" + format.ShowingUnit);
        else
        {
            (slot.State, slot.CreativeId) = (AdSlotState.Showing, creativeId ?? "");
            // Fills in the creative only while the record is still pending and has none. Once
            // TakeImpression has handed the record out, it is no longer reached from here.
            if (format.PendingImpression is { CreativeId: null or "" } impression) impression.CreativeId = slot.CreativeId;
        }
    }

    /// <summary>The ad was closed, or could not be displayed.</summary>
    public void OnFinished(AdKind kind, string? unit)
    {
        var format = Format(kind);
        // With A showing, a close that names B ends the show of A unless B's slot is itself marked
        // showing. Otherwise ShowingUnit would stay set and block further loads.
        if (format.ShowingUnit != null && format.ShowingUnit != unit && format.Find(unit)?.State != AdSlotState.Showing)
        {
            Trace("FINISH_RETARGET", format, unit, "showing=" + format.ShowingUnit);
            unit = format.ShowingUnit;
        }

        var slot = format.Find(unit);
        // A repeated close for a unit finds ShowingUnit cleared and its slot no longer showing,
        // and so returns without touching a load that has begun since.
        if (unit == format.ShowingUnit) format.ShowingUnit = null;
        else if (slot?.State != AdSlotState.Showing) return;
        if (slot != null)
        {
            slot.Empty();
            (slot.FloorRequested, slot.FloorEcpm, slot.Trial, slot.RetryAt) = (false, 0, 0, 0);
            // The next refill starts its search at the slot that was just used.
            format.Cursor = slot.Index;
        }

        // A show changes the stock, so parked slots become due at once and the policy is asked
        // again, instead of after a wait of up to 600 seconds.
        foreach (var parked in format.Slots.Where(each => each.ParkedKeepEmpty))
            (parked.ParkedKeepEmpty, parked.RetryAt) = (false, 0);
        Refill(format);
    }

    /// <summary>Ends a show whose callbacks were lost.</summary>
    public void Recover(AdKind kind)
    {
        if (Format(kind).ShowingUnit is not { } unit) return;
        Trace("RECOVER", Format(kind), unit);
        OnFinished(kind, unit);
    }

    /// <summary>Returns the record once for each ad that was taken.</summary>
    public MaxCpmImpression? TakeImpression(string? unit)
    {
        foreach (var format in m_formats)
        {
            // Matched by unit and cleared when handed out, so a second call for the same show
            // returns null.
            if (format.PendingImpression is not { } impression || impression.AdUnit != unit) continue;
            format.PendingImpression = null;
            return impression;
        }

        return null;
    }

    AdFormat Format(AdKind kind) => m_formats[(int)kind];

    /// <summary>
    /// Only interstitial slot 0 matters here. Any answer lifts the hold, including a failure, which
    /// OnLoadFailed passes as revenue 0.
    /// </summary>
    void OnBaseUnitResult(AdFormat format, AdSlot slot, double revenue)
    {
        if (format.Kind != AdKind.Interstitial || slot.Index != 0) return;
        m_holdForFirstLoad = false;
        // A floor would skew the measured price, so only a load without one is reported. After a
        // failure the callback is kept, and a later load of slot 0 can still serve it.
        if (m_reportFirstEcpm is not { } report || revenue <= 0 || !double.IsFinite(revenue) || slot.FloorRequested) return;
        // Cleared before the call, so the report goes out once even if the callback leads back
        // into the engine.
        m_reportFirstEcpm = null;
        report(revenue * 1000, slot.Network, slot.AdUnit);
    }

    void EndMeasurementOnTimeout()
    {
        // The report callback stays set, so a late answer for slot 0 is still reported. If that
        // slot is still loading, Refill returns and the others get their turn after its result.
        if (!m_active || !m_holdForFirstLoad) return;
        m_holdForFirstLoad = false;
        Refill(AdKind.Interstitial);
    }

    void Refill(AdFormat format)
    {
        if (!m_active || format.ShowingUnit != null || format.Slots.Count == 0) return;
        if (format.Slots.Exists(static slot => slot.State == AdSlotState.Loading)) return;
        // Keeps the engine from loading a slot for which the SDK already holds an ad.
        AdoptSdkReady(format);
        double now = m_now();
        if (ChooseSlot(format, now) is not { } slot) return;
        slot.ParkedKeepEmpty = false;
        bool isMeasuring = m_holdForFirstLoad && format.Kind == AdKind.Interstitial;
        // The default answer has no floor and does not keep the slot empty, so the measuring load
        // goes out unfloored.
        var answer = isMeasuring ? default : m_policy.ResolveFloor(format, slot);
        if (answer.KeepEmpty) Park(format, slot, answer.RetrySeconds, now);
        else Load(format, slot, answer.Floor, now);
    }

    /// <summary>If all empty slots have to wait, a refill is scheduled for the first of them.</summary>
    AdSlot? ChooseSlot(AdFormat format, double now)
    {
        // The search begins at the cursor and falls back to the next idle slot after it. With no
        // idle slot there is nothing to load and no timer is set.
        var slot = format.Slots[format.Cursor];
        if (slot.State != AdSlotState.Idle) slot = format.AfterCursor.FirstOrDefault(each => each.State == AdSlotState.Idle);
        if (slot == null) return null;
        format.Cursor = slot.Index;
        // A slot that is barred or still waiting gives way to one that is due. If none is, the
        // earliest retry time sets the timer: with waits of 3 and 8 seconds, the refill comes in
        // 3.
        if (!MayLoad(slot) || slot.RetryAt > now)
            slot = format.AfterCursor.FirstOrDefault(each => MayLoad(each) && each.RetryAt <= now);
        if (slot != null) format.Cursor = slot.Index;
        else if (format.Slots.Where(MayLoad).MinBy(each => each.RetryAt) is { } next) ScheduleRefill(format, next.RetryAt - now);
        return slot;

        bool MayLoad(AdSlot each) => each.State == AdSlotState.Idle && IsEligible(format, each);
    }

    bool IsEligible(AdFormat format, AdSlot slot)
    {
        if (m_holdForFirstLoad && format.Kind == AdKind.Interstitial && slot.Index > 0) return false;
        // Under strict escalation, slot 2 may load only when slots 0 and 1 have ads. Slot 0 has
        // none before it and passes.
        return !m_policy.StrictEscalation || format.Slots.Take(slot.Index).All(before => before.HasAd);
    }

    void Park(AdFormat format, AdSlot slot, double? wishedSeconds, double now)
    {
        // No wish gives 10 seconds, 0.2 becomes 1 and 3600 becomes 600.
        double seconds = Math.Clamp(wishedSeconds ?? DefaultKeepEmptySeconds, 1, MaxKeepEmptySeconds);
        (slot.ParkedKeepEmpty, slot.Trial, slot.RetryAt) = (true, 0, now + seconds);
        format.Journey.KeepEmpties++;
        string detail = $"wait_s={seconds:0.##}";
        format.Journey.Add(now, slot.Index, "keep_empty", detail);
        Trace("KEEP_EMPTY", format, slot.AdUnit, detail);
        ScheduleRefill(format, seconds);
        // Gives other due slots their turn at once. The recursion ends because each parked slot
        // now waits at least one second and is passed over.
        Refill(format);
    }

    void Load(AdFormat format, AdSlot slot, double? floor, double now)
    {
        (slot.State, slot.LoadStartedAt, slot.LoadedEcpm, slot.Precision, slot.Network) = (AdSlotState.Loading, now, 0, "", "");
        (slot.FloorRequested, slot.FloorEcpm) = (floor != null, floor ?? 0);
        format.Journey.Attempts++;
        string? floorText = floor is { } ecpm ? AdText.SixDecimals(ecpm) : null;
        if (floorText != null) format.Journey.FloorAttempts++;
        // The unit keeps its last floor in the SDK, so an unfloored load after a floored one must
        // clear it by sending null. A unit whose last load had no floor needs no call.
        if (floorText != null || slot.FloorWasSet) TrySetParameter(format, slot.AdUnit, FloorKey, floorText);
        slot.FloorWasSet = floorText != null;
        string detail = floorText != null ? "floor=" + floorText : "unfloored";
        format.Journey.Add(now, slot.Index, "load", detail);
        Trace("LOAD", format, slot.AdUnit, $"trial={slot.Trial} {detail}");
        // The slot is already marked as loading, so a callback during this call finds it in the
        // right state. An exception is handled as a failed load, or the slot would look busy until
        // it counted as stuck.
        try { m_sdk.Load(format.Kind, slot.AdUnit); }
        catch (Exception exception)
        {
            m_logException?.Invoke(exception);
            Backoff(format, slot, -1, "load_call_threw");
        }
    }

    void Backoff(AdFormat format, AdSlot slot, int code, string? error)
    {
        slot.Empty();
        format.Journey.Failures++;
        double now = m_now();
        double delay = FloorRetrySeconds;
        // A no-fill under a floor says that the price was too high, not that the unit is failing,
        // so it leaves Failures alone. A no-fill without a floor takes the other branch.
        if (code == AdError.NoFill && slot.FloorRequested)
        {
            // The increment inside this text is what advances the trial; dropping the journey
            // entry would leave the slot at the same trial.
            format.Journey.Add(now, slot.Index, "no_fill", $"next_trial={++slot.Trial}");
        }
        else
        {
            // The exponent is the count before this failure: the first gives 1 second, the fourth
            // 8, and later ones stay at 8. A successful load sets the count back to 0.
            delay = Math.Min(Math.Pow(2, slot.Failures++), MaxRetrySeconds);
            format.Journey.Add(now, slot.Index, "failed", $"code={code} retry_s={delay:0}");
            Trace("LOAD_FAILED", format, slot.AdUnit, $"code={code} error={AdText.Cut(error, 160)} retry_s={delay:0}");
        }

        slot.RetryAt = now + delay;
        ScheduleRefill(format, delay);
    }

    /// <summary>
    /// A refill that finds all slots waiting schedules another. One timer for each moment is enough; more of them would
    /// multiply for as long as nothing fills.
    /// </summary>
    void ScheduleRefill(AdFormat format, double delay)
    {
        // Moments are compared in whole milliseconds: at 12.3456 seconds, a delay of 1 gives
        // 13346. A second request for that value is dropped.
        long dueMs = (long)Math.Round((m_now() + delay) * 1000);
        if (!format.ScheduledRefills.Add(dueMs)) return;
        m_schedule(Math.Max(delay, 0), () =>
        {
            // Removed before Refill, so that the refill can book a new timer even for the same
            // moment.
            format.ScheduledRefills.Remove(dueMs);
            Refill(format);
        });
    }

    void RefillBypassingBackoff(string cause)
    {
        foreach (var format in m_formats)
        {
            foreach (var slot in format.Slots)
            {
                if (IsStuck(slot))
                {
                    Trace("FOCUS_REISSUE", format, slot.AdUnit, "cause=" + cause);
                    slot.State = AdSlotState.Idle;
                }

                // Parked slots keep their wait, because the policy asked for it; only waits after
                // failures are dropped. The trial number stays as it is.
                if (slot is { State: AdSlotState.Idle, ParkedKeepEmpty: false }) (slot.RetryAt, slot.Failures) = (0, 0);
            }

            Refill(format);
        }
    }

    /// <summary>Called when an ad was requested and none is ready: restarts loads that are due or lost.</summary>
    void Nudge(AdFormat format)
    {
        // While the policy is in a call, a refill from here could call into it again, so the nudge
        // is skipped.
        if (!m_active || format.ShowingUnit != null || m_policy.IsCalling) return;
        double now = m_now();
        bool isDue = false;
        foreach (var slot in format.Slots)
        {
            if (IsStuck(slot))
            {
                Trace("STUCK_REISSUE", format, slot.AdUnit, $"age_s={(int)(now - slot.LoadStartedAt)}");
                (slot.State, slot.RetryAt) = (AdSlotState.Idle, 0);
            }

            isDue |= slot.State == AdSlotState.Idle && slot.RetryAt <= now;
        }

        // Refills only if a slot is due, so frequent calls of IsReady do not shorten a backoff or
        // a parking time.
        if (isDue) Refill(format);
    }

    bool IsStuck(AdSlot slot) => slot.State == AdSlotState.Loading && m_now() - slot.LoadStartedAt > StuckLoadReissueSeconds;

    void TrySetParameter(AdFormat format, string unit, string key, string? value)
    {
        Trace("SET_PARAMETER", format, unit, $"key={key} value={value ?? "<clear>"}");
        // An SDK that is not an IAdMediation gets no parameter, though the trace line is written.
        // An exception is logged and the load goes ahead.
        try { (m_sdk as IAdMediation)?.SetUnitParameter(format.Kind, unit, key, value); }
        catch (Exception exception) { m_logException?.Invoke(exception); }
    }

    /// <summary>Of two equal prices, one that was reported beats an estimate.</summary>
    AdSlot? FindBest(AdFormat format)
    {
        AdSlot? best = null;
        foreach (var slot in format.Slots)
        {
            // A ready slot that the SDK does not confirm is passed over, but its state is left
            // alone.
            if (slot.State != AdSlotState.Ready || AskSdk(format, slot) != true) continue;
            // With an estimated 12 and a reported 12, the reported one wins in either slot order.
            // Without a best so far, the first comparison is false and the rest is not evaluated.
            bool winsTie = slot.LoadedEcpm == best?.LoadedEcpm && best.IsEstimated && !slot.IsEstimated;
            if (best == null || slot.LoadedEcpm > best.LoadedEcpm || winsTie) best = slot;
        }

        return best;
    }

    void AdoptSdkReady(AdFormat format)
    {
        foreach (var slot in format.Slots)
        {
            // A showing slot is left to OnFinished, and one without an answer from the SDK stays
            // as it is.
            if (slot.State == AdSlotState.Showing || AskSdk(format, slot) is not { } isReady) continue;
            // A slot that is still loading and not ready in the SDK agrees with it, so its load
            // goes on undisturbed.
            if (isReady == (slot.State == AdSlotState.Ready)) continue;
            slot.RetryAt = 0;
            // No price has been reported for such an ad, so its floor serves as the estimate, or 0
            // without a floor. If OnLoaded still comes, it replaces the estimate.
            if (isReady)
            {
                (slot.LoadedEcpm, slot.Precision) = slot.FloorRequested
                    ? (slot.FloorEcpm, AdSlot.AdoptedFloor)
                    : (0, AdSlot.AdoptedUnknown);
                Trace("ADOPT_READY", format, slot.AdUnit,
                    $"state={slot.State} ecpm_est={AdText.SixDecimals(slot.LoadedEcpm)} ({slot.Precision})");
                (slot.State, slot.Network, slot.Trial, slot.Failures) = (AdSlotState.Ready, "", 0, 0);
            }
            else
            {
                Trace("STALE_READY", format, slot.AdUnit);
                slot.Empty();
            }
        }
    }

    /// <summary>Null if the SDK fails to answer.</summary>
    bool? AskSdk(AdFormat format, AdSlot slot)
    {
        // Null lets callers tell no answer from a no: AdoptSdkReady then changes nothing, while
        // FindBest and OnLoadFailed treat the ad as unconfirmed.
        try { return m_sdk.IsReady(format.Kind, slot.AdUnit); }
        catch (Exception) { return null; }
    }

    MaxCpmImpression Snapshot(AdFormat format, AdSlot slot) => new()
    {
        ScriptActive = m_policy.UsesScript,
        Variant = Variant,
        AdUnit = slot.AdUnit,
        ScriptSource = ScriptSource,
        ScriptContract = CpmPolicy.ScriptContract,
        ScriptFingerprint = m_policy.ScriptFingerprint,
        FallbackReason = FallbackReason,
        Slot = slot.Index.ToString(CultureInfo.InvariantCulture),
        FloorRequested = slot.FloorRequested,
        FloorEcpm = slot.FloorEcpm,
        FloorStep = slot.Trial,
        LoadedEcpm = slot.LoadedEcpm,
        LoadedPrecision = slot.Precision,
        CreativeId = slot.CreativeId,
        ReadyCandidates = format.Slots.Count(each => each.HasAd),
        Attempts = format.Journey.Attempts,
        Loads = format.Journey.Loads,
        Failures = format.Journey.Failures,
        FloorAttempts = format.Journey.FloorAttempts,
        FloorViolations = format.Journey.FloorViolations,
        KeepEmpties = format.Journey.KeepEmpties,
        JourneyMs = format.Journey.ElapsedMs(m_now()),
        JourneyOmitted = format.Journey.Omitted,
        Journey = format.Journey.ToJson(),
    };

    void Trace(string step, string detail) => m_trace?.Invoke(step, detail);

    void Trace(string step, AdFormat format, string? unit, string? more = null) =>
        Trace(step, $"format={format.Name} unit={unit ?? "<null>"}{(more == null ? "" : " ")}{more}");
}
