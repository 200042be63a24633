/*
 * Decides which steps an offer runs. While an offer is on record its pinned State.Steps are used,
 * so a change of settings can't alter a ladder in progress; otherwise EffectiveLadder reads the
 * current settings. Those settings can draw on LocalDocument, which is built from the authored
 * ladders. When a state is loaded, OnStateLoaded clears the caches and fills in whatever the saved
 * offer lacks: first its steps, then its grant id and start event.
 */
namespace Core.LiveOps.StepOffer;

/// <summary>The ladder in force, and the repair of saves from before offers kept their own.</summary>
public sealed partial class StepOfferService
{
    /// <summary>Classic ladders by their revision. Old saves name theirs by its index, so entries are only ever added.</summary>
    [Authored] List<StepOfferLadderConfig> m_stepLadders = [];

    /// <summary>
    /// An index into m_stepLadders that also serves as the content version of the local document.
    /// </summary>
    [Authored] int m_currentConfigVersion;
    [Authored] List<StepOfferLadderConfig> m_adStepLadders = [];

    /// <summary>The ladder of videos that runs while the remote switch selects none.</summary>
    [Authored] int m_currentAdConfigVersion;

    /// <summary>
    /// Built on first use and dropped in OnStateLoaded.
    /// </summary>
    StepOfferBundleDto? m_localDocument;
    (StepOfferSettings? Settings, int Index) m_reportedFallback;

    /// <summary>
    /// Sets just the version and the ladders; the other keys stay unset, so the remote document or
    /// the built-in values supply them. An authored ad ladder without steps stays in the list as an
    /// empty one to keep the indexes aligned.
    /// </summary>
    public StepOfferBundleDto LocalDocument => m_localDocument ??= new()
    {
        ContentVersion = Math.Max(0, m_currentConfigVersion),
        Steps = StepOfferStepDto.FromLadder(NearestLadder(m_stepLadders, m_currentConfigVersion)),
        AdLadders = m_adStepLadders.Count > 0 ? [.. m_adStepLadders.Select(static ladder => ladder.Document.Steps ?? [])] : null,
    };

    /// <summary>An index into the ladders of videos.</summary>
    public int CurrentAdLadderVersion =>
        StepOfferConfig.AdVariantEnabled ? StepOfferConfig.AdLadderVersion - 1 : m_currentAdConfigVersion;

    /// <summary>The steps that the saved offer started with; without one, those that the next would get.</summary>
    public IReadOnlyList<StepOfferStepSnapshot> Steps =>
        State is { HasEvent: true, Steps: { } pinned } ? pinned : EffectiveLadder(ActiveVariant, out _);

    public int StepCount => Steps.Count;

    /// <summary>
    /// The order matters. BackfillAnalytics needs the pinned steps to find the current one, and the
    /// content version to name the offer, so the ladder must be repaired first.
    /// </summary>
    protected override void OnStateLoaded()
    {
        (m_pendingAd, m_localDocument) = (null, null);
        ForgetSchedules();
        HasSeenAdVariant = Config.Get(AdVariantSeenKey, false);
        if (!State.HasEvent) return;
        if (State.Steps == null) BackfillLadderSnapshot();
        else State.Steps = StepOfferStepSnapshot.CopyLadder(State.Steps);
        BackfillAnalytics();
    }

    /// <summary>
    /// Takes the ladders up to the version and returns the last that has steps. If version 1 is
    /// empty, version 0 is used; with three ladders, version 7 considers all three; a negative
    /// version considers just the first. The result is empty if none has steps.
    /// </summary>
    static List<StepOfferStepConfig> NearestLadder(List<StepOfferLadderConfig> ladders, int version) =>
        ladders.Take(Math.Clamp(version, 0, ladders.Count) + 1).Select(static ladder => ladder.Steps)
            .LastOrDefault(static steps => steps.Count > 0, []);

    /// <summary>
    /// The version handed out is the one asked for, even when the steps come from a lower index.
    /// </summary>
    IReadOnlyList<StepOfferStepSnapshot> EffectiveLadder(StepOfferVariant variant, out int version)
    {
        var settings = StepOfferConfig.Settings;
        version = variant == StepOfferVariant.DailyAd ? CurrentAdLadderVersion : settings.ContentVersion;
        if (variant != StepOfferVariant.DailyAd) return settings.Steps;
        var ladder = settings.GetAdLadder(version, out bool fellBack);
        // Steps comes through here on each read without an offer, so a fallback is logged once for
        // a pair of settings and index, not on every call.
        if (!fellBack || m_reportedFallback == (settings, version)) return ladder;
        m_reportedFallback = (settings, version);
        Log.Warning($"{LogTag} No usable {variant} ladder at index {version} "
            + $"({settings.AdLadders.Count} in the {settings.AdLaddersSource} list); running the nearest older one.");
        return ladder;
    }

    /// <summary>
    /// Warns if the version itself can't be used. An empty list passes silently here, and
    /// BackfillLadderSnapshot then logs its own warning.
    /// </summary>
    List<StepOfferStepConfig> GetStepsForVersion(StepOfferVariant variant, int version)
    {
        var ladders = variant == StepOfferVariant.DailyAd ? m_adStepLadders : m_stepLadders;
        if (ladders.Count > 0 && (version < 0 || version >= ladders.Count || ladders[version].Steps.Count == 0))
        {
            Log.Warning($"{LogTag} No {variant} ladder wired at version {version} (list has {ladders.Count}); "
                + "falling back to the nearest older entry.");
        }

        return NearestLadder(ladders, version);
    }

    /// <summary>
    /// Pins the ladder that the saved ConfigVersion names and copies that number to ContentVersion,
    /// which OfferId reads. If no authored ladder has steps, the one in force is pinned instead.
    /// </summary>
    void BackfillLadderSnapshot()
    {
        State.Steps = GetStepsForVersion(State.Variant, State.ConfigVersion).ConvertAll(StepOfferStepSnapshot.From);
        if (State.Steps.Count == 0)
        {
            Log.Warning($"{LogTag} Running {State.Variant} offer {EventId} names no wired legacy "
                + $"ladder (v{State.ConfigVersion}); pinning the effective one.");
            State.Steps = StepOfferStepSnapshot.CopyLadder(EffectiveLadder(State.Variant, out _));
        }

        State.ContentVersion = State.ConfigVersion;
        Save();
    }

    void BackfillAnalytics()
    {
        // A settled offer skips the mint, since none of its steps will be claimed any more.
        bool hasMinted = !State.Settled && MintCurrentGrantId(), isUnreported = !State.AnalyticsStartSent;
        State.AnalyticsStartSent = true;
        // The flag is saved before the event goes out, so a stop in between can lose the event but
        // not send it twice.
        if (hasMinted || isUnreported) Save();
        if (isUnreported) SendInstanceStarted(migrated: true);
    }
}
