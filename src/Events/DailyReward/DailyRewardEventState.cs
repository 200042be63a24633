using System.Text.Json.Serialization;

namespace Core.LiveOps.DailyReward;

/// <summary>
/// One run of the daily cards, as it is saved. A card index is a place on the board, a reward index one in <see cref="Cards"/>;
/// -1 is none. Times are Unix milliseconds.
/// </summary>
public sealed class DailyRewardEventState : PresentedRoundState
{
    /// <summary>0 in a run that an older version saved.</summary>
    public long WindowStartMs { get; set; }

    /// <summary>The run's own copy of the pool; only older saves lack it.</summary>
    public List<DailyRewardCardSnapshot?>? Cards { get; set; }

    public int ContentVersion { get; set; }

    /// <summary>Drawn when the run starts: whichever card the player turns shows it.</summary>
    public int WonRewardIndex { get; set; } = -1;

    public int SelectedCardIndex { get; set; } = -1;
    public List<int> CardRewardIndices { get; set; } = [];
    public bool RewardGranted { get; set; }
    public bool RewardRevealed { get; set; }

    public bool BonusPickUnlocked { get; set; }
    public int BonusWonRewardIndex { get; set; } = -1;
    public int BonusSelectedCardIndex { get; set; } = -1;
    public List<int> BonusCardRewardIndices { get; set; } = [];
    public bool BonusRewardGranted { get; set; }
    public string? BonusGrantId { get; set; }
    public string? BonusAdAttemptId { get; set; }
    public string? PendingAdAttemptId { get; set; }
    public bool BonusOfferShown { get; set; }

    /// <summary>The attempt ids of watched videos that could buy nothing.</summary>
    public List<string> UnusedAdCredits { get; set; } = [];

    /// <summary>Null in a run that an older version saved.</summary>
    public bool? CompletedSent { get; set; }

    public bool BonusRevealed { get; set; }

    /// <summary>The bonus pick stays on offer after the first reward was shown.</summary>
    public bool BonusOfferKept { get; set; }

    /// <summary>Decided once per run; null until then.</summary>
    public bool? AdPickEligible { get; set; }

    public string? GrantId { get; set; }

    public bool HasSelection => SelectedCardIndex >= 0;
    public bool HasBonusSelection => BonusSelectedCardIndex >= 0;

    [JsonIgnore]
    public int PickCount => HasBonusSelection ? 2 : HasSelection ? 1 : 0;
}
