namespace Core.Gameplay;

/// <summary>The player goes on with more moves.</summary>
public sealed class LevelPlayOnContinueAnalyticsEvent : AnalyticsEvent
{
    /// <param name="clickEventId">The id of the click that led here.</param>
    public LevelPlayOnContinueAnalyticsEvent(
        in LevelAttemptRef attempt, in PlayOnStopRef stop, int surfaceSeq, string? clickEventId, in PlayOnGrant grant)
    {
        attempt.WriteHead(this);
        stop.Write(this, attempt, surfaceSeq);
        AddParameter(EventParameter.NullableString("click_event_id", clickEventId));
        AddParameter(new("payment", LevelAnalyticsNames.Payment(grant.Payment)));
        AddParameter(new("paid_coin_amount", grant.PaidCoinAmount));
        AddParameter(new("moves_granted", grant.MovesGranted));
        AddParameter(new("coin_balance_after", grant.CoinBalanceAfter));
        AddParameter(EventParameter.NullableInt("rewarded_uses_left_after", grant.RewardedUsesLeftAfter));
        AddParameter(new("grant_id", grant.GrantId ?? ""));
        AddParameter(EventParameter.NullableString("purchase_guid", grant.PurchaseGuid is { Length: > 0 } guid ? guid : null));
        AddParameter(EventParameter.NullableString("product_id", grant.ProductId is { Length: > 0 } id ? id : null));
    }

    public override string event_name => "level_play_on_continue";

    public override bool SendToThirdParty => false;
}
