namespace Core.LiveOps.StepOffer;

/// <summary>When the windows of the two variants are open, and which one of each was joined last.</summary>
sealed class StepOfferWindows
{
    const string LastCompletedIdKey = "step_offer_last_completed_id", LastAdCompletedIdKey = "step_offer_ad_last_completed_id";

    IProgressOfferSchedule? m_schedule, m_adSchedule;

    public static string LastIdOf(StepOfferVariant variant) => Config.Get(LastIdKeyOf(variant), "") ?? "";

    public static void SetLastId(StepOfferVariant variant, string id) =>
        Config.Set(LastIdKeyOf(variant), id, ConfigFlags.Synced);

    public static string IdOf(StepOfferVariant variant, ProgressOfferWindow window) => IdPrefixOf(variant) + window.StartMs;

    public static bool CanJoin(StepOfferVariant variant, ProgressOfferWindow window) =>
        window.Active && !window.HasId(LastIdOf(variant), IdPrefixOf(variant));

    /// <summary>The schedules are read anew when they are next needed.</summary>
    public void Forget() => m_schedule = m_adSchedule = null;

    public ProgressOfferWindow At(StepOfferVariant variant, long ms) => ScheduleFor(variant).Resolve(ms);

    /// <summary>The start of the window in which an offer runs; old saves lack it.</summary>
    public long StartOf(StepOfferState offer)
    {
        if (offer.WindowStartMs > 0) return offer.WindowStartMs;
        var window = At(offer.Variant, offer.StartMs);
        return window.HasId(offer.EventId, IdPrefixOf(offer.Variant)) ? window.StartMs : offer.StartMs;
    }

    static string IdPrefixOf(StepOfferVariant variant) => variant == StepOfferVariant.DailyAd ? "soad_" : "so_";

    static string LastIdKeyOf(StepOfferVariant variant) =>
        variant == StepOfferVariant.DailyAd ? LastAdCompletedIdKey : LastCompletedIdKey;

    IProgressOfferSchedule ScheduleFor(StepOfferVariant variant) => variant == StepOfferVariant.DailyAd
        ? m_adSchedule ??= StepOfferConfig.GetAdSchedule()
        : m_schedule ??= StepOfferConfig.GetSchedule();
}
