using Core.Shop.Data;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The shipped settings of one slot. Without tiles it plays the built-in board.</summary>
public sealed class PushTheTempoTuningConfig : DataAsset
{
    [Authored] int m_slotNumber = 1;
    [Authored] bool m_enabled = true;
    [Authored] int m_unlockLevel = PushTheTempoConfig.DefaultUnlockLevel;
    [Authored] DayOfWeek m_startDay = DayOfWeek.Wednesday, m_endDay = DayOfWeek.Thursday;
    [Authored] int m_startHour = 8, m_startMinute, m_endHour = 8, m_endMinute;
    [Authored] bool m_shuffleTiles = true;
    [Authored] List<string> m_roundProductIds = [];
    [Authored] List<TileEntry> m_tiles = [];

    public int SlotNumber => Math.Clamp(m_slotNumber, 1, PushTheTempoConfig.SlotCount);

    public int Slot => SlotNumber - 1;

    public string BundleKey => PushTheTempoBundle.KeyForSlot(Slot);

    public bool HasRoundProductIds => !m_roundProductIds.TrueForAll(string.IsNullOrWhiteSpace);

    public bool HasTiles => m_tiles.Count > 0;

    public PushTheTempoBundleDto Document => field ??= new()
    {
        Enabled = m_enabled,
        UnlockLevel = Math.Max(1, m_unlockLevel),
        StartDay = (int)m_startDay,
        StartHour = Math.Clamp(m_startHour, 0, 23),
        StartMinute = Math.Clamp(m_startMinute, 0, 59),
        EndDay = (int)m_endDay,
        EndHour = Math.Clamp(m_endHour, 0, 23),
        EndMinute = Math.Clamp(m_endMinute, 0, 59),
        ShuffleTiles = m_shuffleTiles,
        RoundProductIds = HasRoundProductIds ? [.. m_roundProductIds.Select(static id => id.Trim())] : null,
        Tiles = HasTiles ? [.. m_tiles.Select(static tile => tile.ToDto())] : null,
    };

    /// <inheritdoc cref="PushTheTempoTileDto"/>
    public sealed class TileEntry
    {
        [Authored] public GameResourceType Type { get; set; } = GameResourceType.Coin;

        [Authored] public long Amount { get; set; } = 100;

        [Authored] public List<int> Weights { get; set; } = [];

        public PushTheTempoTileDto ToDto() => new(Type, Amount, Weights.Count > 0 ? Weights : null);
    }
}
