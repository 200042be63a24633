using Desktop.Ads;
using DorvoBrumo.Ads;

namespace Driver;

/// <summary>Controls the stand-in for the ad networks. The setting persists across restarts.</summary>
static class AdCommands
{
    [Command("ads play", "videos are shown, as for a player", BeforeStart = true)]
    static void Play(Session session) => Choose(session, HouseAdBehaviour.Plays);

    [Command("ads instant", "videos end at once with their reward, as after \"only\"", BeforeStart = true)]
    static void Instant(Session session) => Choose(session, HouseAdBehaviour.EndsAtOnce);

    [Command("ads no fill", "no ad is ready", BeforeStart = true)]
    static void NoFill(Session session) => Choose(session, HouseAdBehaviour.NoFill);

    [Command("ads fail", "ads are ready, but can't be displayed", BeforeStart = true)]
    static void Fail(Session session) => Choose(session, HouseAdBehaviour.Fails);

    [Command("ads hang", "a show gets no answer; the game gives it up after 11.5 seconds and logs an error", BeforeStart = true)]
    static void Hang(Session session) => Choose(session, HouseAdBehaviour.Hangs);

    [Topic("ads", "ready, interstitialReady, playing, decision, removed", OnRequest = true)]
    static object Ads()
    {
        var ads = AppLovinMaxService.Instance;
        return new
        {
            Ready = ads.RewardedReady,
            ads.InterstitialReady,
            Playing = AdSdks.Mediation!.IsPlayingInWindow,
            Decision = ads.LastInterstitialDecision,
            Removed = ads.AdsRemoved,
        };
    }

    static void Choose(Session session, HouseAdBehaviour behaviour)
    {
        SaveCommands.Set(session, HouseAdNetwork.BehaviourKey, behaviour.ToString());
        if (session.IsRunning && behaviour != HouseAdBehaviour.NoFill)
            session.TryRunUntil(static () => AppLovinMaxService.HasInstance && AppLovinMaxService.Instance.RewardedReady, 10);
    }
}
