using Core.Shop;
using DorvoBrumo.IAP;
using static Core.LiveOps.StatusText;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>Commands and status for the options panel.</summary>
public sealed partial class OnePlusOneOfferService
{
    public string DebugStatus =>
        (IsUnlocked ? "unlocked" : $"locked (lvl {PlayerLevel}/{UnlockLevel})") + DescribeWindow() + DescribeLedger()
            + DescribeShow();

    public void DebugResetEvent()
    {
        if (State.HasEvent && !State.Settled) ReportSettled("cancelled", CanClaimFree ? 1 : 0, LifecycleCustom);
        (State, m_window.Value) = (new OnePlusOneOfferState(), new OnePlusOneOfferWindowState());
        DebugRebuildSchedule();
    }

    public void DebugSkipCooldown()
    {
        if (WindowState.CooldownUntilMs == 0) return;
        WindowState.CooldownUntilMs = 0;
        SaveWithLedgerAndTick();
    }

    public void DebugRebuildSchedule()
    {
        m_schedule = null;
        SaveWithLedgerAndTick();
    }

    public void DebugSimulatePurchase()
    {
        if (!State.HasEvent) return;
        if (FindManifestEntry(ProductId) is { } entry)
            ShopProductRegistrar.Grant(entry, PurchaseDelivery.Simulated(ProductId, FeatureKey, EventId, ProductId));
        else Log.Warning($"{LogTag} no IsOnePlusOneOffer manifest entry for '{ProductId}' — nothing to simulate.");
    }

    /// <summary>Logs a warning for each mistake in the packs, their rows and the calendar.</summary>
    public void ValidateAuthoring()
    {
        foreach (string problem in OnePlusOneOfferAuthoring.FindProblems(m_packConfig)) Log.Warning($"{LogTag} {problem}");
    }

    string DescribeWindow() => CurrentWindow is { HasWindow: true } window
        ? $" | {(window.Active ? "window OPEN" : "next window")} v{window.Variant + 1} {FormatUtc(window.StartMs)} → "
            + $"{FormatUtc(window.EndMs)}"
        : " | no sale day configured";

    string DescribeLedger() => WindowState is { HasWindow: true } ledger
        ? $" | ledger v{ledger.Variant + 1}@{FormatUtc(ledger.WindowStartMs)}: shows {ledger.CyclesStarted}/"
            + $"{OnePlusOneOfferConfig.MaxCyclesPerWindow}, purchases {ledger.Purchases}, last bought "
            + $"{YesOrNo(ledger.LastCycleBought)}"
            + (NowMs < ledger.CooldownUntilMs ? ", cooldown until " + FormatUtc(ledger.CooldownUntilMs) : "")
        : "";

    string DescribeShow()
    {
        if (!State.HasEvent)
        {
            var block = WindowState.GetStartBlock(CurrentWindow, NowMs, OnePlusOneOfferConfig.WindowRules);
            return block != OnePlusOneOfferStartBlock.None ? $" | no show: {block}" : " | no show (starts on next tick)";
        }

        return $" | show {EventId} #{State.CycleIndex} sells {ProductId}, ends {FormatUtc(State.EndMs)} "
            + $"({RemainingMs / TimeSpan.MillisecondsPerMinute} min left), bought {YesOrNo(Purchased)}, "
            + $"free {(FreeClaimed ? "taken" : "open")}, settled {YesOrNo(State.Settled)}, reveal {State.PendingReveal}"
            + (IsAwaitingFreeClaim ? ", HELD for the free claim" : "");
    }
}
