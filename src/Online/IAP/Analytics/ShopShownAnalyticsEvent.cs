namespace DorvoBrumo.IAP;

/// <summary>The shop has shown offers of the server's storefront.</summary>
public sealed class ShopShownAnalyticsEvent : AnalyticsEvent
{
    public ShopShownAnalyticsEvent(
        string campaignSegment, string storefront, string shopVersion, string offerIds, int offerCount, string shopTags)
    {
        AddParameter(new("campaign_segment", campaignSegment));
        AddParameter(new("shop_storefront", storefront));
        AddParameter(new("shop_version", shopVersion));
        AddParameter(new("offer_ids", offerIds));
        AddParameter(new("offer_count", offerCount));
        AddParameter(new("shop_tags", shopTags));
    }

    public override string event_name => "shop_shown";

    public override bool SendToThirdParty => false;
}
