namespace DorvoBrumo.Ads;

/// <summary>Which kind of campaign brought the player.</summary>
public sealed class SegmentationService : Service<SegmentationService>
{
    public const string CampaignTypeKey = "ua_campaign_type";

    /// <summary>"iaa" for players who are expected to watch ads, "iap", "blended" or "default".</summary>
    public string UserCampaignType => Config.Get(CampaignTypeKey, "default") ?? "default";
}
