/*
 * Takes an ad from stock, follows its show and frees the slot afterwards. TryTake picks the best
 * confirmed slot, stores a snapshot for revenue reporting and sets ShowingUnit, which blocks
 * loading for that format. OnDisplayed adds the creative, TakeImpression hands out the snapshot,
 * and OnFinished empties the slot and starts refilling. Recover stands in for an OnFinished that
 * never came; without either, the format would stay blocked.
 */
using System.Globalization;

namespace DorvoBrumo.Ads;

/// <summary>Hands out the best ad that is ready. Callbacks can get lost, so readiness is confirmed with the SDK.</summary>
public sealed partial class MaxCpmEngine
{
    /// <summary>If no ad is ready, also restarts loads that are due or lost.</summary>
    public bool IsReady(AdKind kind)
    {
        var format = Format(kind);
        AdoptSdkReady(format);
        if (FindBest(format) != null) return true;
        Nudge(format);
        return false;
    }

    /// <summary>0 if nothing is ready.</summary>
    public double BestEcpm(AdKind kind) =>
        Format(kind).Slots.Where(slot => slot.State == SlotState.Ready).Select(slot => slot.LoadedEcpm).DefaultIfEmpty().Max();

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
        (slot.State, slot.CreativeId) = (SlotState.Showing, "");
        // Must come before the new journey, since the snapshot reads the counters of the old one.
        // The new journey then collects the loads that lead up to the next show.
        format.PendingImpression = Snapshot(format, slot);
        format.Journey = new CpmJourney(m_now());
        return format.ShowingUnit = slot.AdUnit;
    }

    public void OnDisplayed(AdKind kind, string? unit, string? creativeId)
    {
        var format = Format(kind);
        if (format.Find(unit) is not { } slot) return;
        // Neither odd case changes any state; they are only traced.
        if (format.ShowingUnit == null) Trace("DISPLAYED_ORPHAN", format, unit);
        else if (format.ShowingUnit != unit) Trace("DISPLAYED_MISMATCH", format, unit, "showing=" + format.ShowingUnit);
        else
        {
            (slot.State, slot.CreativeId) = (SlotState.Showing, creativeId ?? "");
            // Does nothing if TakeImpression has already handed out the record.
            if (format.PendingImpression is { CreativeId: null or "" } impression) impression.CreativeId = slot.CreativeId;
        }
    }

    /// <summary>The ad was closed, or could not be displayed.</summary>
    public void OnFinished(AdKind kind, string? unit)
    {
        var format = Format(kind);
        // The callback names a unit that isn't on show, so it is taken as the end of the current
        // show. With A showing and B merely ready, a finish for B ends A.
        if (format.ShowingUnit != null && format.ShowingUnit != unit && format.Find(unit)?.State != SlotState.Showing)
        {
            Trace("FINISH_RETARGET", format, unit, "showing=" + format.ShowingUnit);
            unit = format.ShowingUnit;
        }

        var slot = format.Find(unit);
        if (unit == format.ShowingUnit) format.ShowingUnit = null;
        else if (slot?.State != SlotState.Showing) return;
        if (slot != null)
        {
            slot.Empty();
            (slot.FloorRequested, slot.FloorEcpm, slot.Trial, slot.RetryAt) = (false, 0, 0, 0);
            // The freed slot is the first that the loader tries. FloorWasSet is kept, because the
            // SDK may still hold the floor and the next unfloored load has to clear it.
            format.Cursor = slot.Index;
        }

        // The end of a show cuts the parked waits short, so these slots can be asked about again
        // at once.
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
            // The record outlives the show until the next TryTake replaces it, so revenue reported
            // after the close still finds it.
            if (format.PendingImpression is not { } impression || impression.AdUnit != unit) continue;
            format.PendingImpression = null;
            return impression;
        }

        return null;
    }

    /// <summary>Of two equal prices, one that was reported beats an estimate.</summary>
    Slot? FindBest(AdFormat format)
    {
        Slot? best = null;
        foreach (var slot in format.Slots)
        {
            // A slot that the SDK can't answer for is passed over but stays ready.
            if (slot.State != SlotState.Ready || AskSdk(format, slot) != true) continue;
            // While best is null the comparison is false, so best isn't dereferenced. If slot 0
            // has an adopted floor of 5 and slot 1 a reported 5, slot 1 wins; in other ties the
            // earlier slot stays.
            bool winsTie = slot.LoadedEcpm == best?.LoadedEcpm && best.IsEstimated && !slot.IsEstimated;
            if (best == null || slot.LoadedEcpm > best.LoadedEcpm || winsTie) best = slot;
        }

        return best;
    }

    void AdoptSdkReady(AdFormat format)
    {
        foreach (var slot in format.Slots)
        {
            // A showing slot is freed only by OnFinished, and without an answer from the SDK a
            // slot keeps its state.
            if (slot.State == SlotState.Showing || AskSdk(format, slot) is not { } isReady) continue;
            // Also leaves a loading slot alone while its ad isn't ready.
            if (isReady == (slot.State == SlotState.Ready)) continue;
            slot.RetryAt = 0;
            // The loaded callback was missed, so the price is unknown. The requested floor serves
            // as the estimate, or 0 if there was none.
            if (isReady)
            {
                (slot.LoadedEcpm, slot.Precision) = slot.FloorRequested
                    ? (slot.FloorEcpm, Slot.AdoptedFloor)
                    : (0, Slot.AdoptedUnknown);
                // Traced before the assignment below, so that it shows the state the slot was in.
                Trace("ADOPT_READY", format, slot.AdUnit,
                    $"state={slot.State} ecpm_est={AdText.SixDecimals(slot.LoadedEcpm)} ({slot.Precision})");
                (slot.State, slot.Network, slot.Trial, slot.Failures) = (SlotState.Ready, "", 0, 0);
            }
            else
            {
                Trace("STALE_READY", format, slot.AdUnit);
                // With RetryAt at 0, the slot can load again at the next refill.
                slot.Empty();
            }
        }
    }

    /// <summary>Null if the SDK fails to answer.</summary>
    bool? AskSdk(AdFormat format, Slot slot)
    {
        try { return m_sdk.IsReady(format.Kind, slot.AdUnit); }
        catch (Exception) { return null; }
    }

    /// <summary>
    /// Copies the values now, because OnFinished resets the slot. The slot is already marked as
    /// showing, so ReadyCandidates includes the taken ad.
    /// </summary>
    MaxCpmImpression Snapshot(AdFormat format, Slot slot) => new()
    {
        ScriptActive = m_useScript && ScriptSource != Defaults,
        Variant = Variant,
        AdUnit = slot.AdUnit,
        ScriptSource = ScriptSource,
        ScriptContract = ScriptContract,
        ScriptFingerprint = ScriptFingerprint,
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
}
