/*
 * Decides which slot loads next and what follows from each result. Refill is the way into every
 * load: it picks a slot with ChooseSlot, asks ResolveFloor for a price floor, and then either
 * loads the slot or parks it empty for a while. OnLoaded marks the slot ready and refills at once,
 * so the slots of a format fill in a chain. OnLoadFailed goes through Backoff, which sets the
 * slot's RetryAt and a timer for the next Refill. Nothing loads before Start, after Stop, or while
 * the format shows an ad.
 */
namespace DorvoBrumo.Ads;

/// <summary>Fills the slots, one load at a time per format, and backs off after failures.</summary>
public sealed partial class MaxCpmEngine
{
    /// <summary>The parameter of an ad unit that carries its floor.</summary>
    public const string FloorKey = "jC7Fp";

    const double FloorRetrySeconds = 1;
    const double MaxRetrySeconds = 8;
    const double DefaultKeepEmptySeconds = 10;
    const double MaxKeepEmptySeconds = 600;
    const double StuckLoadReissueSeconds = 20;

    public void Refill(AdKind kind) => Refill(Format(kind));

    public void RefillAfterFocus() => RefillBypassingBackoff("focus");

    public void RefillAfterReachability() => RefillBypassingBackoff("reachability");

    /// <param name="revenue">Dollars for one impression.</param>
    public void OnLoaded(AdKind kind, string? unit, double revenue, string? precision, string? network)
    {
        var format = Format(kind);
        if (format.Find(unit) is not { } slot) return;
        // The SDK reports dollars per impression: 0.0025 becomes an eCPM of 2.5. A negative
        // revenue becomes 0, which isn't counted as a floor violation below.
        double ecpm = Math.Max(0, revenue) * 1000;
        if (ecpm > 0 && slot.FloorRequested && ecpm < slot.FloorEcpm) format.Journey.FloorViolations++;
        (slot.Precision, slot.Network, slot.LoadedEcpm) = (precision ?? "", network ?? "", ecpm);
        (slot.State, slot.RetryAt, slot.Failures) = (SlotState.Ready, 0, 0);
        // Trial is left alone here, so that Snapshot can still report the floor step that filled;
        // OnFinished resets it.
        format.Journey.Loads++;
        string detail = $"ecpm={AdText.SixDecimals(ecpm)} precision={slot.Precision}";
        format.Journey.Add(m_now(), slot.Index, "loaded", detail);
        Trace("LOADED", format, unit, $"{detail} network={AdText.Cut(slot.Network, 48)}");
        // Has to precede Refill: it lifts the hold on the other interstitial slots, which can then
        // load right away.
        OnBaseUnitResult(format, slot, revenue);
        Refill(format);
    }

    /// <param name="unit">Without one, the load that is under way is meant.</param>
    public void OnLoadFailed(AdKind kind, string? unit, int code, string? error)
    {
        var format = Format(kind);
        // A format has at most one slot loading, so a failure without a unit can only belong to
        // that one.
        var slot = string.IsNullOrEmpty(unit) ? format.Slots.Find(each => each.State == SlotState.Loading) : format.Find(unit);
        if (slot == null) return;
        // A ready ad is given up unless the SDK confirms it; an SDK that throws counts as not
        // confirming. Failures for idle or showing slots, and for ready ones that are confirmed,
        // are ignored as late.
        bool isInvalidated = slot.State == SlotState.Ready && AskSdk(format, slot) != true;
        if (isInvalidated) Trace("READY_INVALIDATED", format, slot.AdUnit, $"code={code}");
        else if (slot.State == SlotState.Loading) OnBaseUnitResult(format, slot, 0);
        else return;
        Backoff(format, slot, code, error);
    }

    void Refill(AdFormat format)
    {
        if (!m_active || format.ShowingUnit != null || format.Slots.Count == 0) return;
        if (format.Slots.Exists(static slot => slot.State == SlotState.Loading)) return;
        // Corrects the slot states first, so that no load is spent on a unit that already holds an
        // ad.
        AdoptSdkReady(format);
        double now = m_now();
        if (ChooseSlot(format, now) is not { } slot) return;
        slot.ParkedKeepEmpty = false;
        var answer = ResolveFloor(format, slot);
        if (answer.KeepEmpty) Park(format, slot, answer.RetrySeconds, now);
        else Load(format, slot, answer.Floor, now);
    }

    /// <summary>If all empty slots have to wait, a refill is scheduled for the first of them.</summary>
    Slot? ChooseSlot(AdFormat format, double now)
    {
        // The caller has ruled out an empty list. The cursor moves to the first idle slot even if
        // that one has to wait, because the search below starts after it.
        var slot = format.Slots[format.Cursor];
        if (slot.State != SlotState.Idle) slot = format.AfterCursor.FirstOrDefault(each => each.State == SlotState.Idle);
        if (slot == null) return null;
        format.Cursor = slot.Index;
        // With slot 0 ready, slot 1 waiting and slot 2 due, a cursor at 0 moves to 1, and the
        // search in the order 2, 0, 1 picks slot 2.
        if (!MayLoad(slot) || slot.RetryAt > now)
            slot = format.AfterCursor.FirstOrDefault(each => MayLoad(each) && each.RetryAt <= now);
        // Only eligible slots get a timer. If none is eligible, the next refill has to come from
        // elsewhere, such as a load result or the end of a show.
        if (slot != null) format.Cursor = slot.Index;
        else if (format.Slots.Where(MayLoad).MinBy(each => each.RetryAt) is { } next) ScheduleRefill(format, next.RetryAt - now);
        return slot;

        bool MayLoad(Slot each) => each.State == SlotState.Idle && IsEligible(format, each);
    }

    bool IsEligible(AdFormat format, Slot slot)
    {
        if (m_holdForFirstLoad && format.Kind == AdKind.Interstitial && slot.Index > 0) return false;
        // Under strict escalation slot 2 waits until slots 0 and 1 both have an ad, ready or
        // showing. Slot 0 has nothing before it and passes.
        return !StrictEscalation || format.Slots.Take(slot.Index).All(before => before.HasAd);
    }

    void Park(AdFormat format, Slot slot, double? wishedSeconds, double now)
    {
        // No wish means 10 seconds; a wish of 0.2 becomes 1 and one of 900 becomes 600.
        double seconds = Math.Clamp(wishedSeconds ?? DefaultKeepEmptySeconds, 1, MaxKeepEmptySeconds);
        (slot.ParkedKeepEmpty, slot.Trial, slot.RetryAt) = (true, 0, now + seconds);
        format.Journey.KeepEmpties++;
        string detail = $"wait_s={seconds:0.##}";
        format.Journey.Add(now, slot.Index, "keep_empty", detail);
        Trace("KEEP_EMPTY", format, slot.AdUnit, detail);
        ScheduleRefill(format, seconds);
        // Gives the other slots their turn. The recursion ends because each parked slot is at
        // least a second from being due.
        Refill(format);
    }

    /// <summary>
    /// The slot is marked as loading before the SDK is called, so a callback that arrives during
    /// the call finds the right state.
    /// </summary>
    void Load(AdFormat format, Slot slot, double? floor, double now)
    {
        (slot.State, slot.LoadStartedAt, slot.LoadedEcpm, slot.Precision, slot.Network) = (SlotState.Loading, now, 0, "", "");
        (slot.FloorRequested, slot.FloorEcpm) = (floor != null, floor ?? 0);
        format.Journey.Attempts++;
        string? floorText = floor is { } ecpm ? AdText.SixDecimals(ecpm) : null;
        if (floorText != null) format.Journey.FloorAttempts++;
        // A null value clears the floor of an earlier load, which would otherwise apply to this
        // unfloored one. Units without a floor before or now are left alone.
        if (floorText != null || slot.FloorWasSet) TrySetParameter(format, slot.AdUnit, FloorKey, floorText);
        slot.FloorWasSet = floorText != null;
        string detail = floorText != null ? "floor=" + floorText : "unfloored";
        format.Journey.Add(now, slot.Index, "load", detail);
        Trace("LOAD", format, slot.AdUnit, $"trial={slot.Trial} {detail}");
        try { m_sdk.Load(format.Kind, slot.AdUnit); }
        catch (Exception exception)
        {
            m_logException?.Invoke(exception);
            Backoff(format, slot, -1, "load_call_threw");
        }
    }

    void Backoff(AdFormat format, Slot slot, int code, string? error)
    {
        // Resets only the state and price; FloorRequested is still needed for the test below.
        slot.Empty();
        format.Journey.Failures++;
        double now = m_now();
        double delay = FloorRetrySeconds;
        // Here the floor was too high, so the next trial follows after a second and Failures
        // doesn't grow. Other failures, including no fill without a floor, wait 1, 2, 4 and then 8
        // seconds each time.
        if (code == AdError.NoFill && slot.FloorRequested)
        {
            format.Journey.Add(now, slot.Index, "no_fill", $"next_trial={++slot.Trial}");
        }
        else
        {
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
        // Requests that round to the same millisecond share a timer: 13.3456 s becomes 13346.
        long dueMs = (long)Math.Round((m_now() + delay) * 1000);
        if (!format.ScheduledRefills.Add(dueMs)) return;
        m_schedule(Math.Max(delay, 0), () =>
        {
            // Removed before the refill, which may need to schedule the same moment again.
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
                    slot.State = SlotState.Idle;
                }

                // Parked slots keep their wait, since they are empty by decision and not through a
                // failure.
                if (slot is { State: SlotState.Idle, ParkedKeepEmpty: false }) (slot.RetryAt, slot.Failures) = (0, 0);
            }

            Refill(format);
        }
    }

    /// <summary>Called when an ad was requested and none is ready: restarts loads that are due or lost.</summary>
    void Nudge(AdFormat format)
    {
        if (!m_active || format.ShowingUnit != null || m_inPolicyCall) return;
        double now = m_now();
        bool isDue = false;
        foreach (var slot in format.Slots)
        {
            if (IsStuck(slot))
            {
                Trace("STUCK_REISSUE", format, slot.AdUnit, $"age_s={(int)(now - slot.LoadStartedAt)}");
                (slot.State, slot.RetryAt) = (SlotState.Idle, 0);
            }

            isDue |= slot.State == SlotState.Idle && slot.RetryAt <= now;
        }

        // Eligibility isn't checked here; ChooseSlot does that.
        if (isDue) Refill(format);
    }

    bool IsStuck(Slot slot) => slot.State == SlotState.Loading && m_now() - slot.LoadStartedAt > StuckLoadReissueSeconds;

    void TrySetParameter(AdFormat format, string unit, string key, string? value)
    {
        Trace("SET_PARAMETER", format, unit, $"key={key} value={value ?? "<clear>"}");
        // An SDK that isn't an IAdMediation is skipped, and a failure is only logged, so the load
        // goes ahead either way.
        try { (m_sdk as IAdMediation)?.SetUnitParameter(format.Kind, unit, key, value); }
        catch (Exception exception) { m_logException?.Invoke(exception); }
    }
}
