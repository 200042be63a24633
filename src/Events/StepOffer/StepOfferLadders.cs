namespace Core.LiveOps.StepOffer;

/// <summary>The authored ladders, and which ladder a new offer gets.</summary>
/// <param name="classic">By their revision. Old saves name theirs by its index, so entries are only ever added.</param>
/// <param name="currentAdVersion">The ladder of videos that runs while the remote switch selects none.</param>
sealed class StepOfferLadders(
    List<StepOfferLadderConfig> classic, int currentVersion, List<StepOfferLadderConfig> ad, int currentAdVersion)
{
    (StepOfferSettings? Settings, int Index) m_reportedFallback;

    public StepOfferBundleDto LocalDocument { get; } = new()
    {
        ContentVersion = Math.Max(0, currentVersion),
        Steps = StepOfferStepDto.FromLadder(Nearest(classic, currentVersion)),
        AdLadders = ad.Count > 0 ? [.. ad.Select(static ladder => ladder.Document.Steps ?? [])] : null,
    };

    /// <summary>An index into the ladders of videos.</summary>
    public int CurrentAdVersion => StepOfferConfig.AdVariantEnabled ? StepOfferConfig.AdLadderVersion - 1 : currentAdVersion;

    /// <summary>The steps that an offer gets if it starts now.</summary>
    public IReadOnlyList<StepOfferStepSnapshot> ForNewOffer(StepOfferVariant variant, out int version)
    {
        var settings = StepOfferConfig.Settings;
        version = variant == StepOfferVariant.DailyAd ? CurrentAdVersion : settings.ContentVersion;
        if (variant != StepOfferVariant.DailyAd) return settings.Steps;
        var ladder = settings.GetAdLadder(version, out bool fellBack);
        if (!fellBack || m_reportedFallback == (settings, version)) return ladder;
        m_reportedFallback = (settings, version);
        Log.Warning($"{StepOfferService.LogTag} No usable {variant} ladder at index {version} "
            + $"({settings.AdLadders.Count} in the {settings.AdLaddersSource} list); running the nearest older one.");
        return ladder;
    }

    /// <summary>Gives an offer from before offers kept their own ladder the one that it was running.</summary>
    public void Complete(StepOfferState offer)
    {
        offer.Steps = FindAuthored(offer.Variant, offer.ConfigVersion).ConvertAll(StepOfferStepSnapshot.From);
        if (offer.Steps.Count == 0)
        {
            Log.Warning($"{StepOfferService.LogTag} Running {offer.Variant} offer {offer.EventId} names no wired legacy "
                + $"ladder (v{offer.ConfigVersion}); pinning the effective one.");
            offer.Steps = StepOfferStepSnapshot.CopyLadder(ForNewOffer(offer.Variant, out _));
        }

        offer.ContentVersion = offer.ConfigVersion;
    }

    static List<StepOfferStepConfig> Nearest(List<StepOfferLadderConfig> ladders, int version) =>
        ladders.Take(Math.Clamp(version, 0, ladders.Count) + 1).Select(static ladder => ladder.Steps)
            .LastOrDefault(static steps => steps.Count > 0, []);

    List<StepOfferStepConfig> FindAuthored(StepOfferVariant variant, int version)
    {
        var ladder = AuthoredRevisions.Find(variant == StepOfferVariant.DailyAd ? ad : classic, version,
            static ladder => ladder.Steps.Count > 0, $"{StepOfferService.LogTag} No {variant} ladder");
        return ladder != null ? ladder.Steps : [];
    }
}
