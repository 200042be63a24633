namespace Core.Gameplay;

/// <summary>The player answered an offer to continue.</summary>
public sealed class LevelPlayOnClickAnalyticsEvent : AnalyticsEvent
{
    /// <param name="hadEnoughCoins">Given when coins were chosen.</param>
    public LevelPlayOnClickAnalyticsEvent(
        in LevelAttemptRef attempt, in PlayOnStopRef stop, int surfaceSeq, PlayOnDecision decision,
        bool? hadEnoughCoins, long decisionLatencyMs)
    {
        attempt.WriteHead(this);
        stop.Write(this, attempt, surfaceSeq);
        AddParameter(new("decision", LevelAnalyticsNames.Decision(decision)));
        AddParameter(EventParameter.NullableBool("had_enough_coins", hadEnoughCoins));
        AddParameter(new("decision_latency_ms", decisionLatencyMs));
    }

    public override string event_name => "level_play_on_click";

    public override bool SendToThirdParty => false;
}
