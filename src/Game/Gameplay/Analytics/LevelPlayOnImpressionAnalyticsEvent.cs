using System.Text.Json;

namespace Core.Gameplay;

/// <summary>The player saw an offer to go on.</summary>
public sealed class LevelPlayOnImpressionAnalyticsEvent : AnalyticsEvent
{
    readonly IReadOnlyList<string?> m_warningEvents;

    public LevelPlayOnImpressionAnalyticsEvent(
        in LevelAttemptRef attempt, in PlayOnStopRef stop, int surfaceSeq, in PlayOnOffer offer)
    {
        m_warningEvents = offer.WarningEvents ?? [];
        attempt.WriteHead(this);
        stop.Write(this, attempt, surfaceSeq);
        AddParameter(new("surface", LevelAnalyticsNames.Surface(offer.Surface)));
        AddParameter(EventParameter.NullableInt("coin_price", offer.CoinPrice));
        AddParameter(EventParameter.NullableInt("moves_offered", offer.MovesOffered));
        AddParameter(new("coin_balance", offer.CoinBalance));
        AddParameter(new("rewarded_offered", offer.RewardedOffered));
        AddParameter(EventParameter.NullableInt("rewarded_uses_left", offer.RewardedUsesLeft));
        AddParameter(EventParameter.NullableInt("rewarded_moves_offered", offer.RewardedMovesOffered));
        AddParameter(new("iap_offer_shown", offer.IapOfferShown));
        AddParameter(EventParameter.NullableString("iap_product_id", offer.IapProductId is { Length: > 0 } id ? id : null));
        AddParameter(EventParameter.NullableInt("iap_moves_offered", offer.IapMovesOffered));
    }

    public override string event_name => "level_play_on_impression";

    public override bool SendToThirdParty => false;

    protected override void WriteParametersTo(Utf8JsonWriter writer)
    {
        base.WriteParametersTo(writer);
        writer.WriteStringCollection("warning_events", m_warningEvents);
    }
}
