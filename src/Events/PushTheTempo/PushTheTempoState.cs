namespace Core.LiveOps.PushTheTempo;

/// <summary>The saved record of one board. Wins are first drawn, then presented, then paid, always in their order.</summary>
public sealed class PushTheTempoState : PresentedRoundState
{
    public int Slot { get; set; }

    /// <summary>0 in older saves.</summary>
    public long WindowStartMs { get; set; }

    public List<PushTheTempoTileDto> Board { get; set; } = [];

    public List<string?> RoundProductIds { get; set; } = [];

    public bool BoardShuffled { get; set; }

    /// <summary>Places on the board, in the order in which they were won.</summary>
    public List<int> WonTileIndices { get; set; } = [];

    public int PresentedCount { get; set; }

    public int ClaimedCount { get; set; }

    public bool FreeSpinUsed { get; set; }

    public string? LastClaimGrantId { get; set; }

    public int LastClaimFrom { get; set; }

    public int LastClaimTo { get; set; }

    /// <summary>
    /// The grant ids of the latest bought spins. They outlast the board, since a store may deliver again at any time.
    /// </summary>
    public List<string> DeliveredGrantIds { get; set; } = [];
}
