namespace Core.LiveOps.PushTheTempo;

/// <summary>The settings of one weekly slot: each from its remote document, else its asset, else the built-in value.</summary>
public sealed class PushTheTempoSlotConfig(int slot)
{
    (PushTheTempoBundleDto? Doc, PushTheTempoBundleDto? Local) m_scheduleSources;
    WeeklyWindowSchedule? m_schedule;

    /// <summary>Cached for its id, since the window is read every frame.</summary>
    PushTheTempoWindow m_lastWindow;

    public int Slot => slot;

    public int SlotNumber => slot + 1;

    /// <summary>The setting that holds the id of the slot's last event, whose window isn't joined again.</summary>
    public string LastCompletedIdKey { get; } = PushTheTempoService.LastCompletedIdKeyPrefix + (slot + 1);

    public PushTheTempoTuningConfig? Tuning { get; set; }

    public LiveOpsDocument<PushTheTempoBundleDto> Bundle => PushTheTempoBundle.Get(slot);

    public PushTheTempoBundleDto? Doc => Bundle.Doc;

    public PushTheTempoBundleDto? Local => Tuning != null ? Tuning.Document : null;

    public bool HasDoc => Doc != null;

    /// <summary>A slot without a document or an asset never opens.</summary>
    public bool HasSource => Local != null || HasDoc;

    public int UnlockLevel => Math.Max(1, Doc?.UnlockLevel ?? Local?.UnlockLevel ?? PushTheTempoConfig.DefaultUnlockLevel);

    public DayOfWeek StartDay => DayOf(Doc?.StartDay ?? Local?.StartDay) ?? PushTheTempoConfig.DefaultStart(slot).Day;

    public int StartHour => Math.Clamp(Doc?.StartHour ?? Local?.StartHour ?? PushTheTempoConfig.DefaultStart(slot).Hour, 0, 23);

    public int StartMinute =>
        Math.Clamp(Doc?.StartMinute ?? Local?.StartMinute ?? PushTheTempoConfig.DefaultStart(slot).Minute, 0, 59);

    public DayOfWeek EndDay => DayOf(Doc?.EndDay ?? Local?.EndDay) ?? PushTheTempoConfig.DefaultEnd(slot).Day;

    public int EndHour => Math.Clamp(Doc?.EndHour ?? Local?.EndHour ?? PushTheTempoConfig.DefaultEnd(slot).Hour, 0, 23);

    public int EndMinute => Math.Clamp(Doc?.EndMinute ?? Local?.EndMinute ?? PushTheTempoConfig.DefaultEnd(slot).Minute, 0, 59);

    public bool ShuffleTiles => Doc?.ShuffleTiles ?? Local?.ShuffleTiles ?? true;

    /// <summary>An empty remote list hides that of the asset: no spin is sold then.</summary>
    public IReadOnlyList<string?> RoundProductIds => Doc?.RoundProductIds ?? Local?.RoundProductIds ?? [];

    public IReadOnlyList<PushTheTempoTileDto?>? AuthoredTiles => Doc?.Tiles is { Count: > 0 } remote ? remote : Local?.Tiles;

    public bool HasAuthoredTiles => AuthoredTiles != null;

    public IReadOnlyList<PushTheTempoTileDto?> Tiles => AuthoredTiles ?? PushTheTempoConfig.DefaultTiles;

    public IProgressOfferSchedule? GetSchedule()
    {
        if (!HasSource) return null;
        if (m_schedule != null && m_scheduleSources == (Doc, Local)) return m_schedule;
        m_scheduleSources = (Doc, Local);
        return m_schedule = new(StartDay, new TimeSpan(StartHour, StartMinute, 0), EndDay, new TimeSpan(EndHour, EndMinute, 0));
    }

    public PushTheTempoWindow GetWindow(long nowMs)
    {
        if (GetSchedule()?.Resolve(nowMs) is not { } window) return PushTheTempoWindow.None;
        string? id = m_lastWindow.StartMs == window.StartMs ? m_lastWindow.EventId : null;
        return m_lastWindow =
            new(slot, id ?? PushTheTempoConfig.EventIdFor(slot, window.StartMs), window.StartMs, window.EndMs, window.NextStartMs);
    }

    public string DescribeSchedule() => $"{StartDay} {StartHour:00}:{StartMinute:00} → {EndDay} {EndHour:00}:{EndMinute:00} UTC";

    static DayOfWeek? DayOf(int? number) => (DayOfWeek?)((number % 7 + 7) % 7);
}

/// <summary>The open window of a slot or, between two, its next one.</summary>
public readonly record struct PushTheTempoWindow(int Slot, string? EventId, long StartMs, long EndMs, long NextStartMs)
{
    public static PushTheTempoWindow None => default;

    public bool HasWindow => !string.IsNullOrEmpty(EventId) && StartMs < EndMs;

    public bool IsActiveAt(long nowMs) => HasWindow && StartMs <= nowMs && nowMs < EndMs;

    public bool IsUpcomingAt(long nowMs) => HasWindow && nowMs < StartMs;
}
