using static DorvoBrumo.Ads.AppLovinMaxService;

namespace DorvoBrumo.Ads;

/// <summary>Decides on ads between levels: a script does, within fixed rules. Without a usable script there are none.</summary>
sealed class InterstitialGate(AppLovinMaxService ads, AdShows shows, AdScripts scripts)
{
    const string JsUnavailable = "js_unavailable";

    /// <summary>The level of a pre-check that succeeded; the decision that follows reuses its ids.</summary>
    int? m_precheckLevel;

    /// <summary>The ids of the last decision.</summary>
    public AttemptIds Ids { get; private set; }

    /// <summary>For the options panel.</summary>
    public string LastDecision { get; set; } = "-";

    /// <summary>The decision that follows for this level reuses the ids of this one.</summary>
    public bool Precheck(AdOccasion occasion, string? gameGuid)
    {
        if (!Decide(occasion, gameGuid, reusePrecheck: false)) return false;
        m_precheckLevel = occasion.Level;
        return true;
    }

    public void ForgetPrecheck() => m_precheckLevel = null;

    public bool Decide(AdOccasion occasion, string? gameGuid, bool reusePrecheck)
    {
        if (!reusePrecheck || m_precheckLevel != occasion.Level)
            Ids = new(NewAdAttemptId(), gameGuid ?? CurrentGameGuid());
        m_precheckLevel = null;
        ads.CatchUp();
        string? reason = Evaluate(occasion);
        if (reason == null) NoteDecision("SHOW", occasion);
        else Block(occasion, reason, DecisionGate);
        return reason == null;
    }

    /// <returns>The reason why no ad is shown; null if one is.</returns>
    public string? Evaluate(AdOccasion occasion)
    {
        if (shows.IsInterstitialOpen) shows.RecoverIfStale(AdKind.Interstitial, AdText.Interstitial);
        if (ads.AdsRemoved) return "ads_removed";
        if (!ads.AdsEnabled) return "disabled";
        if (shows.IsInterstitialOpen) return InFlight;
        if (scripts.Decide(occasion) is not var (show, reason)) return JsUnavailable;
        return !show ? reason ?? "js_blocked" : ads.InterstitialReady ? null : NotReady;
    }

    public void NoteDecision(string verdict, AdOccasion occasion) =>
        LastDecision = $"{verdict} @L{occasion.Level} {occasion.Placement}";

    public void Block(AdOccasion occasion, string reason, string stage)
    {
        NoteDecision("BLOCK " + reason, occasion);
        string? states = reason switch
        {
            NotReady => ads.Engine?.Describe(AdKind.Interstitial),
            JsUnavailable => $"unavail:{scripts.Fault} {ads.Route.DescribeStart()}",
            _ => null,
        };
        bool? reachable = reason == NotReady ? ads.IsReachable : null;
        shows.Send(
            new AdBlockedAnalyticsEvent(
                AdText.Interstitial, occasion.Placement, reason, scripts.Identity, stage, states, reachable),
            Ids);
    }
}
