/*
 * Builds the status texts and runs the commands for testing the themed offer by hand. The texts
 * are worked out anew at each read from the schedule, the saved state and the skin settings. Two
 * switches are kept here and act through the skin selection: a forced skin goes before the
 * schedule in NextVariantId, and a simulated missing download makes IsSkinReady false. Their
 * setters raise the change event after the new value is in place. An offer on record keeps its own
 * skin, because VariantId prefers the saved one to the override.
 */
using Core.LiveOps.ChoiceOffers;
using static Core.LiveOps.StatusText;
using SkinConfig = Core.LiveOps.DynamicDorvoChoiceOffer.DynamicDorvoChoiceOfferConfig;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>Commands and status for the options panel.</summary>
public sealed partial class DynamicDorvoChoiceOfferService
{
    /// <summary>The skin of the next offer, whatever the schedule says.</summary>
    public string? DebugVariantOverride { get; private set; }

    /// <summary>
    /// IsSkinReady looks at this last, after asking for the pack, so a real download can still
    /// start while the switch is on.
    /// </summary>
    public bool DebugSimulateSkinsMissing { get; private set; }

    /// <summary>
    /// The level part is joined from two halves: level 12 of 20 reads "locked (lvl 12/20 for 'x')",
    /// level 25 reads "level ok (lvl 25, unlock 20 for 'x')". The blocker is that of the next skin,
    /// which may differ from the shown one while an offer is on record.
    /// </summary>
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
            // The cap is tested first, since it stops further offers however much time the window
            // has left.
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

    public override void DebugResetEvent()
    {
        // Cleared before the base reset, so that the reset runs with the cache already empty.
        SkinConfig.Bundle.ClearCache();
        base.DebugResetEvent();
    }

    public void DebugSetVariantOverride(string? id)
    {
        // The id isn't checked against the list. One that can't start is kept with a warning, and
        // CanTriggerNow then stays false instead of falling back to the schedule.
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
        // With skins A, B (disabled) and C and A forced, the search starts at 1, passes B and
        // picks C. From C it starts at 3, finds nothing and passes null, which lifts the override.
        // An override that isn't on the list starts again at 0.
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

    /// <summary>
    /// Null means that nothing here refuses. The window and its cap aren't tested, unlike in
    /// CanTriggerNow.
    /// </summary>
    protected override string? DebugTriggerRefusal() => !IsUnlocked || !HasSellableContent
        ? $"cannot trigger: A/B arm {(IsFeatureEnabled ? "on" : "off")}, unlocked {IsUnlocked}, sellable {HasSellableContent}."
        : SkinStartBlocker(NextVariantId) is { } reason ? $"cannot trigger: {reason} ({NoFallback})." : null;

    string DescribeWait()
    {
        if (!IsInWindow) return "waiting for the window";
        if (CanTriggerNow) return "one starts on the next menu visit";
        if (WindowCapReached) return $"window cap reached ({WindowBuyCount}/{SkinConfig.WindowMaxBuyCount(VariantId)} bought)";
        // Reached only with the window open and the cap not met, so if the skin has no blocker
        // either, the base conditions or the remaining time are what is left.
        return SkinStartBlocker(NextVariantId) ?? "the window is open but a full offer no longer fits (or the session phase holds)";
    }

    string DescribeSkin(DynamicDorvoChoiceOfferVariant skin)
    {
        string id = skin.TrimmedId;
        // A disabled skin ends here, so its A/B arm and pack aren't listed.
        if (!skin.Enabled) return id + " (DISABLED — wired, not on the schedule)";
        return $"{id} [unlock {SkinConfig.SkinUnlockLevel(id)}]"
            + (SkinConfig.AbKey(id) is { } key
                ? $" [A/B {key}: {(SkinConfig.IsArmOn(id) ? "on" : "OFF — not scheduled")}]" : " [no A/B key]")
            + (skin.HasButton && skin.HasCanvas ? "" : " (incomplete)")
            + (skin.OwnFeatureKey is { } pack ? $" [own pack {pack}: " : " [base pack: ")
            + (IsSkinReady(id) ? "ready]" : "NOT cached]");
    }
}
