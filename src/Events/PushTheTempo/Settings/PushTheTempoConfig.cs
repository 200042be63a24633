using static Core.Shop.Data.GameResourceType;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The two weekly slots, midweek and weekend, and what is built in.</summary>
public static class PushTheTempoConfig
{
    public const int SlotCount = 2, DefaultUnlockLevel = 45;

    static readonly PushTheTempoSlotConfig[] s_slots = [new(0), new(1)];

    public static ReadOnlySpan<PushTheTempoSlotConfig> Slots => s_slots;

    public static IReadOnlyList<PushTheTempoTileDto> DefaultTiles { get; } =
    [
        new(InfiniteMoves, 2), new(BigBall, 2), new(InfiniteMoves, 2), new(BigBall, 2), new(Coin, 100),
        new(InfiniteMoves, 2), new(InfiniteMoves, 2), new(Coin, 100), new(Coin, 100), new(InfiniteMoves, 2),
        new(BigBall, 2), new(Coin, 100), new(Coin, 100), new(Coin, 100),
    ];

    public static bool HasSource => Array.Exists(s_slots, static slot => slot.HasSource);

    public static bool GloballyEnabled => PushTheTempoFeature.Enabled;

    public static bool Enabled => GloballyEnabled && HasSource;

    /// <summary>The unlock level of the slot that opens first.</summary>
    public static int UnlockLevel
    {
        get
        {
            int? lowest = null;
            foreach (var slot in s_slots)
            {
                if (slot.HasSource) lowest = Math.Min(lowest ?? int.MaxValue, slot.UnlockLevel);
            }

            return lowest ?? DefaultUnlockLevel;
        }
    }

    public static PushTheTempoSlotConfig Get(int slot) => s_slots[Checked(slot)];

    public static void SetTuning(int slot, PushTheTempoTuningConfig? asset) => Get(slot).Tuning = asset;

    public static string EventIdPrefixOf(int slot) => $"ptt{slot + 1}_";

    public static string EventIdFor(int slot, long startMs) => EventIdPrefixOf(slot) + startMs;

    public static (DayOfWeek Day, int Hour, int Minute) DefaultStart(int slot) =>
        (slot == 0 ? DayOfWeek.Wednesday : DayOfWeek.Saturday, 8, 0);

    public static (DayOfWeek Day, int Hour, int Minute) DefaultEnd(int slot) =>
        (slot == 0 ? DayOfWeek.Thursday : DayOfWeek.Monday, 8, 0);

    /// <summary>0 if no slot ever opens.</summary>
    public static long NextStartMs(long nowMs) => s_slots
        .Select(slot => slot.GetWindow(nowMs))
        .Where(static window => window.HasWindow)
        .Min(window => (long?)(window.IsUpcomingAt(nowMs) ? window.StartMs : window.NextStartMs)) ?? 0;

    /// <param name="spinIndex">1 for the first paid spin.</param>
    public static string ProductIdForSpin(IReadOnlyList<string?>? ids, int spinIndex) =>
        ids is { Count: > 0 } && spinIndex > 0 ? ids[Math.Min(spinIndex, ids.Count) - 1] ?? "" : "";

    internal static int Checked(int slot) =>
        slot is >= 0 and < SlotCount ? slot
            : throw new ArgumentOutOfRangeException(nameof(slot), $"Push the Tempo has {SlotCount} slots.");
}
