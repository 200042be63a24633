using Core.LiveOps;
using Core.LiveOps.ProgressOffer;

namespace Core.Options;

/// <summary>Restarts or ends the progress offer, and shows its schedule.</summary>
sealed class ProgressOfferOptions : DebugOptions
{
    const string ProgressOffer = "Progress Offer";

    [Option(ProgressOffer)] public bool Daily_Reshow_Enabled => ProgressOfferConfig.Settings.DailyReshowEnabled;

    [Option(ProgressOffer)] public int Daily_Reshow_Cooldown_Minutes => ProgressOfferConfig.Settings.DailyReshowCooldownMinutes;

    [Option(ProgressOffer)] public int First_Instance_Minutes => ProgressOfferConfig.Settings.FirstInstanceMinutes;

    [Option(ProgressOffer)] public int Min_Remaining_Minutes_To_Join => ProgressOfferConfig.Settings.MinRemainingMinutes;

    [Option(ProgressOffer, "Offer Window (UTC)")]
    public string Progress_Offer_Window
    {
        get
        {
            var s = ProgressOfferConfig.Settings;
            return StatusText.WeeklyWindow("week", (s.StartDay, s.StartHour, s.StartMinute), (s.EndDay, s.EndHour, s.EndMinute));
        }
    }

    [Option(ProgressOffer)]
    static IEnumerable<OptionRow> ProgressOfferRows() => new LiveOpsRows<ProgressOfferService>("Progress_Offer")
    {
        Reset = static offer => offer.DebugResetEvent(),
        ResetName = "Reset_Progress_Offer",
        EndNow = static offer =>
        {
            offer.DebugExpireNow();
            PendingClaimsSequence.ResetSessionFlag();
            MenuFlows.Enqueue<PendingClaimsSequence>(allowInInitialPhase: false);
        },
        EndNowName = "Expire_Progress_Offer_Now",
        Settings = static () => ProgressOfferConfig.Settings,
        Reload = ProgressOfferBundle.ClearCache,
        RunningVersion = static offer => offer.HasActiveEvent ? offer.ContentVersion : null,
    }.Build();
}
