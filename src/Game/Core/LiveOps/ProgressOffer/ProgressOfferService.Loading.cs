namespace Core.LiveOps.ProgressOffer;

/// <summary>The authored tracks, and the repair of older saves.</summary>
public sealed partial class ProgressOfferService
{
    const string LegacyIntroSeenKey = "progress_offer_first_intro_seen";

    [Authored] List<RewardConfigRevision> m_rewardConfigs = [];
    [Authored] int m_currentConfigVersion;

    protected override void OnStateLoaded()
    {
        m_schedule = ProgressOfferConfig.GetSchedule();
        m_purchases.Load();
        if (IsFirstInstance && Config.Get(LegacyIntroSeenKey, false)) State.IntroSeen = true;
        if (!State.HasEvent || State.Stages != null) return;

        var revision = GetConfigForVersion(State.ConfigVersion);
        var asset = State.PayerVariant && revision?.Payer != null ? revision.Payer : revision?.NonPayer;
        State.Stages = ProgressOfferConfig.CopyStages(ProgressOfferSettings.Resolve(null, asset != null
            ? asset.Document : null).Stages);
        State.ContentVersion = State.ConfigVersion;
        Save();
    }

    RewardConfigRevision? GetConfigForVersion(int version)
    {
        if (m_rewardConfigs.Count == 0) return null;
        if (m_rewardConfigs.ElementAtOrDefault(version)?.NonPayer == null)
        {
            Log.Warning($"{LogTag} No reward config wired at version {version} (list has {m_rewardConfigs.Count}); "
                + "falling back to the nearest older entry.");
        }

        return m_rewardConfigs.Take(Math.Max(0, version) + 1).LastOrDefault(static revision => revision.NonPayer != null);
    }

    void BackfillAnalytics()
    {
        if (!IsFeatureEnabled || !State.HasEvent) return;
        bool lacksProduct = Purchased && string.IsNullOrEmpty(State.PurchasedProductId), lacksStart = !State.AnalyticsStartSent;
        if (lacksProduct) State.PurchasedProductId = ProductId;
        State.AnalyticsStartSent = true;
        if (MintReachedStageGrantIds().Count > 0 || lacksProduct || lacksStart) Save();
        if (lacksStart) ReportStarted(migrated: true);
    }
}
