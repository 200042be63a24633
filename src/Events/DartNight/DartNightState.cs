namespace Core.LiveOps.DartNight;

/// <summary>The night on record. It is saved under these names.</summary>
public sealed class DartNightState : TimedRoundState
{
    public bool Joined { get; set; }

    public int PlayerScore { get; set; }

    public int StreakWins { get; set; }

    public List<int> ClaimedSteps { get; set; } = [];

    /// <summary>The night is over and ranked, and waits for the claim.</summary>
    public bool Settled { get; set; }

    public int FinalRank { get; set; }

    public long LastSimMs { get; set; }

    /// <summary>Older versions, as on the player's other computer, go on from this minute of the night.</summary>
    public int LastSimMinute { get; set; }

    public List<BotState> Bots { get; set; } = [];

    /// <summary>Copied from the settings at the start, as are the ranks and multipliers.</summary>
    public List<RewardStepSnapshot>? Steps { get; set; }

    public List<RankRewardSnapshot>? RankRewards { get; set; }

    public List<int>? Multipliers { get; set; }

    public int ContentVersion { get; set; }

    public Dictionary<int, string> StepGrantIds { get; set; } = [];

    public string? RankRewardGrantId { get; set; }

    public bool RankRewardClaimed { get; set; }
}
