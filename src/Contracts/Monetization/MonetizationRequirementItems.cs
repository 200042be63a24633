namespace ZarederIdeve.Contracts.Monetization;

/// <summary>The values of a player that a requirement can ask for.</summary>
public static class MonetizationRequirementItems
{
    public const string Lives = "Lives";
    public const string Gold = "Gold";
    public const string CurrentLevel = "CurrentLevel";
    public const string MaxReachedLevel = "MaxReachedLevel";
    public const string MetaIndex = "MetaIndex";
    public const string AccountAgeDays = "AccountAgeDays";
    public const string ConsecutiveFailCount = "ConsecutiveFailCount";
    public const string ShopOpenCount = "ShopOpenCount";
    public const string GoldSpentCount = "GoldSpentCount";
    public const string SessionCount = "SessionCount";
    public const string LastFailedLevel = "LastFailedLevel";
    public const string LevelSuccessCount = "LevelSuccessCount";
    public const string IapPurchaseCount = "IapPurchaseCount";
    public const string OfferPurchaseCount = "OfferPurchaseCount";
    public const string OfferTagPurchaseCount = "OfferTagPurchaseCount";
    public const string OfferTagPresenceCount = "OfferTagPresenceCount";
    public const string InExperiment = "InExperiment";
    public const string InExperimentVariant = "InExperimentVariant";
    public const string CampaignSegment = "CampaignSegment";
    public const string Country = "Country";
    public const string Platform = "Platform";
    public const string ActiveBuild = "ActiveBuild";
    public const string InstallBuild = "InstallBuild";
    public const string InstallDate = "InstallDate";
    public const string AppVersion = "AppVersion";
    public const string InstallAppVersion = "InstallAppVersion";
    public const string IsSandbox = "IsSandbox";
    public const string IsPayer = "IsPayer";
    public const string UserSegment = "UserSegment";
    public const string UserSegmentValue = "UserSegmentValue";
    public const string AdEcpm = "AdEcpm";

    public static IReadOnlyList<string> All { get; } =
    [
        Lives, Gold, CurrentLevel, MaxReachedLevel, MetaIndex, AccountAgeDays, ConsecutiveFailCount, ShopOpenCount,
        GoldSpentCount, SessionCount, LastFailedLevel, LevelSuccessCount, IapPurchaseCount, OfferPurchaseCount,
        OfferTagPurchaseCount, OfferTagPresenceCount, InExperiment, InExperimentVariant, CampaignSegment, Country, Platform,
        ActiveBuild, InstallBuild, InstallDate, AppVersion, InstallAppVersion, IsSandbox, IsPayer, UserSegment,
        UserSegmentValue, AdEcpm,
    ];
}
