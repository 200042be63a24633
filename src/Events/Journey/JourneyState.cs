namespace Core.LiveOps.Journey;

/// <summary>The saved state of the journey: how far the payouts have got. Progress itself is the player's level.</summary>
public sealed class JourneyState
{
    public const int NothingPaid = -1;
    public const int NeverSettled = 0;
    public const int NoContentVersion = 0;

    /// <summary>Rungs up to this level are paid, and the screen's bar has climbed to it.</summary>
    public int AnimatedThroughLevel { get; set => field = Math.Max(value, NothingPaid); } = NothingPaid;

    public int SettledBuildNumber { get; set; } = NeverSettled;
    public string? SettledLadderFingerprint { get; set; }
    public int StartSentContentVersion { get; set; } = NoContentVersion;
    public int CompletedSentContentVersion { get; set; } = NoContentVersion;

    /// <summary>The grant id of each rung whose payout isn't done yet, by the rung's id.</summary>
    public Dictionary<string, string> PendingGrantIds { get; set; } = [];
}
