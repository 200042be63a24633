namespace DorvoBrumo.Ads;

/// <summary>One show from its request to its end. Its id ties the reports together.</summary>
/// <param name="AdType">"rewarded" also for a substitute.</param>
/// <param name="AdUnit">None for the simulated ad.</param>
public sealed record AdAttempt(string Id, string AdType, string? Placement, string? GameGuid, string? AdUnit)
{
    public const string InterAttemptKey = "ads_attempt_inflight_inter";
    public const string RewardedAttemptKey = "ads_attempt_inflight_rewarded";

    public string? RewardItemsJson { get; init; }

    public SubstituteShow? Substitute { get; init; }

    public string? Network { get; set; }

    public bool Clicked { get; private set; }

    public bool Ended { get; private set; }

    /// <summary>The attempt's saved form was deleted.</summary>
    public bool Forgotten { get; set; }

    /// <summary>The format that is really shown.</summary>
    public AdKind Kind => AdType == AdText.Rewarded && Substitute == null ? AdKind.Rewarded : AdKind.Interstitial;

    /// <summary>The preference key under which it is saved while it lasts.</summary>
    public string PrefsKey => Kind == AdKind.Rewarded ? RewardedAttemptKey : InterAttemptKey;

    public void MarkClicked() => Clicked |= !Ended;

    /// <summary>True only once: the caller that gets it reports the end.</summary>
    public bool TryEnd() => !Ended && (Ended = true);
}
