namespace DorvoBrumo.Ads;

/// <summary>The segments that the options panel can force; each is its name in lower case.</summary>
public enum CampaignOverrideOption
{
    None,
    IAA,
    IAP,
    Blended,
    Organic,
    Adjoe,
    Mistplay,
    Asa,
    Restricted,
    Other,
    Default,
}
