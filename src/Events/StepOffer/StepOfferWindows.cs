namespace Core.LiveOps.StepOffer;

/// <summary>When the windows of the two variants are open, and which one of each was joined last.</summary>
sealed class StepOfferWindows
{
    const string IdPrefix = "so_", AdIdPrefix = "soad_";

    static readonly LastWindow s_last = new("step_offer_last_completed_id", IdPrefix),
        s_lastAd = new("step_offer_ad_last_completed_id", AdIdPrefix);

    IProgressOfferSchedule? m_schedule, m_adSchedule;

    /// <summary>Cached, since it is asked for in every frame between a finished offer and the end of its window.</summary>
    (StepOfferVariant Variant, long StartMs, string? Id) m_id;

    public static IEnumerable<string> SyncedKeys => [.. s_last.SyncedKeys, .. s_lastAd.SyncedKeys];

    public static LastWindow LastOf(StepOfferVariant variant) => variant == StepOfferVariant.DailyAd ? s_lastAd : s_last;

    public static bool CanJoin(StepOfferVariant variant, ProgressOfferWindow window) =>
        window.Active && !LastOf(variant).Covers(window);

    /// <summary>The schedules are read anew when they are next needed.</summary>
    public void Forget() => m_schedule = m_adSchedule = null;

    public ProgressOfferWindow At(StepOfferVariant variant, long ms) => ScheduleFor(variant).Resolve(ms);

    public string IdOf(StepOfferVariant variant, ProgressOfferWindow window)
    {
        if (m_id.Id == null || m_id.Variant != variant || m_id.StartMs != window.StartMs)
            m_id = (variant, window.StartMs, $"{(variant == StepOfferVariant.DailyAd ? AdIdPrefix : IdPrefix)}{window.StartMs}");
        return m_id.Id;
    }

    /// <summary>The start of the window in which an offer runs; old saves lack it.</summary>
    public long StartOf(StepOfferState offer)
    {
        if (offer.WindowStartMs > 0) return offer.WindowStartMs;
        var window = At(offer.Variant, offer.StartMs);
        return IdOf(offer.Variant, window) == offer.EventId ? window.StartMs : offer.StartMs;
    }

    IProgressOfferSchedule ScheduleFor(StepOfferVariant variant) => variant == StepOfferVariant.DailyAd
        ? m_adSchedule ??= StepOfferConfig.GetAdSchedule()
        : m_schedule ??= StepOfferConfig.GetSchedule();
}
