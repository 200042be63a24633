namespace Core.LiveOps.ProgressOffer;

/// <summary>The saved record of the present progress offer.</summary>
public sealed class ProgressOfferState : TimedRoundState
{
    public bool Purchased { get; set; }

    /// <summary>The levels won since the start.</summary>
    public int Progress { get; set; }

    public bool PayerVariant { get; set; }
    public List<ProgressOfferStageSnapshot>? Stages { get; set; }
    public int ContentVersion { get; set; }

    /// <summary>The revision of the authored tracks at the start.</summary>
    public int ConfigVersion { get; set; }

    /// <summary>The name of <see cref="RoundState.IntroShown"/> in old saves.</summary>
    public bool IntroSeen { set => IntroShown |= value; }

    public List<int> ClaimedStages { get; set; } = [];
    public Dictionary<int, string> StageGrantIds { get; set; } = [];
    public string? PurchaseGuid { get; set; }
    public string? PurchasedProductId { get; set; }
    public bool ExpiredEventSent { get; set; }

    /// <summary>Set at the end of an offer that owes stages, else when it is cleared.</summary>
    public bool SettledEventSent { get; set; }

    /// <summary>Paid at the end, and not yet shown.</summary>
    public List<int> PendingRevealStages { get; set; } = [];
}
