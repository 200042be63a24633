namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The saved ledger of a sale window, which decides whether another show may start in it.</summary>
public sealed class OnePlusOneOfferWindowState
{
    public long WindowStartMs { get; set; }
    public long WindowEndMs { get; set; }
    public int Variant { get; set; } = -1;
    public int CyclesStarted { get; set; }
    public int Purchases { get; set; }
    public bool LastCycleBought { get; set; }
    public long CooldownUntilMs { get; set; }

    public bool HasWindow => Variant >= 0;

    public bool Counts(int variant, long windowStartMs) => HasWindow && (Variant, WindowStartMs) == (variant, windowStartMs);

    public OnePlusOneOfferStartBlock GetStartBlock(OnePlusOneOfferWindow window, long nowMs, OnePlusOneOfferWindowRules rules)
    {
        if (!window.Active) return OnePlusOneOfferStartBlock.NoWindow;
        if (window.EndMs - nowMs < rules.MinCycleMs) return OnePlusOneOfferStartBlock.TooLate;
        if (!Counts(window.Variant, window.StartMs)) return OnePlusOneOfferStartBlock.None;
        if (CyclesStarted >= rules.MaxCycles) return OnePlusOneOfferStartBlock.WindowExhausted;
        if (CyclesStarted > 0 && !LastCycleBought && !rules.ReshowUnbought) return OnePlusOneOfferStartBlock.NotBought;
        return nowMs < CooldownUntilMs ? OnePlusOneOfferStartBlock.CoolingDown : OnePlusOneOfferStartBlock.None;
    }

    /// <summary>0 if there is no sale day at all.</summary>
    public long NextOpportunityMs(OnePlusOneOfferWindow window, long nowMs, OnePlusOneOfferWindowRules rules) =>
        GetStartBlock(window, nowMs, rules) switch
        {
            OnePlusOneOfferStartBlock.None => nowMs,
            OnePlusOneOfferStartBlock.CoolingDown when window.EndMs - CooldownUntilMs >= rules.MinCycleMs => CooldownUntilMs,
            _ => window.NextStartMs,
        };

    public void RecordCycleStart(OnePlusOneOfferWindow window)
    {
        if (!Counts(window.Variant, window.StartMs))
        {
            WindowStartMs = window.StartMs;
            WindowEndMs = window.EndMs;
            Variant = window.Variant;
            CyclesStarted = 0;
            Purchases = 0;
            LastCycleBought = false;
            CooldownUntilMs = 0;
        }

        CyclesStarted++;
    }

    public void RecordCycleConcluded(bool bought, long nowMs, OnePlusOneOfferWindowRules rules)
    {
        LastCycleBought = bought;
        CooldownUntilMs = nowMs + rules.CooldownMs;
    }
}

/// <summary>Why no show can start now.</summary>
public enum OnePlusOneOfferStartBlock
{
    None,
    NoWindow,
    TooLate,
    WindowExhausted,
    NotBought,
    CoolingDown,
}

/// <summary>The sale window that is open or, between two, the next one.</summary>
/// <param name="Variant">Its sale day, from 0.</param>
public readonly record struct OnePlusOneOfferWindow(bool Active, int Variant, long StartMs, long EndMs, long NextStartMs)
{
    public static OnePlusOneOfferWindow None => new(false, -1, 0, 0, 0);

    public bool HasWindow => Variant >= 0;
}

/// <summary>How the shows of one sale window follow each other.</summary>
/// <param name="MinCycleMs">No show starts in a window that has less time left.</param>
public readonly record struct OnePlusOneOfferWindowRules(long CycleMs, long CooldownMs, int MaxCycles, bool ReshowUnbought,
    long MinCycleMs);
