using Core.Events;
using Core.Shop.Data;
using DorvoBrumo.Ads;

namespace Core.Economy;

/// <summary>
/// Removes ads, permanently or for some minutes. Consecutive minutes form one run, which is reported as spent when it ends, so
/// that the ledger balances.
/// </summary>
public sealed class NoAdsApplier : IResourceApplier
{
    const string RunMinutesKey = "no_ads_timed_run_minutes";
    const string RunEndMsKey = "no_ads_timed_run_end_ms";

    SecondsTick m_tick;

    /// <summary>Minutes granted in the present run.</summary>
    public static long RunMinutes
    {
        get => Config.Get(RunMinutesKey, 0L);
        set => Config.Set(RunMinutesKey, Math.Max(value, 0), ConfigFlags.Synced);
    }

    /// <summary>UTC in Unix milliseconds; 0 without a run.</summary>
    public static long RunEndMs
    {
        get => Config.Get(RunEndMsKey, 0L);
        set => Config.Set(RunEndMsKey, Math.Max(value, 0), ConfigFlags.Synced);
    }

    public static long NowMs() => TimeUtility.UnixMilliseconds;

    public static NoAdsApplier Register(EconomyService economy)
    {
        var applier = new NoAdsApplier();
        economy.RegisterApplier(GameResourceType.NoAds, applier);
        economy.RegisterApplier(GameResourceType.TimedNoAds, applier);
        return applier;
    }

    public ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        var ads = AppLovinMaxService.Instance;
        switch (type)
        {
            case GameResourceType.TimedNoAds when delta > 0:
                ads.SetAdsRemovedForSeconds(delta * 60);
                RunMinutes += delta;
                RunEndMs = ads.AdsRemovedUntilMs;
                return ApplyResult.Full(delta);
            case GameResourceType.TimedNoAds:
                (RunMinutes, RunEndMs) = (0, 0);
                return ApplyResult.Full(delta);
            case GameResourceType.NoAds when delta > 0:
                if (ads.AdsRemovedByPurchase) return ApplyResult.None(ChangeReasons.Owned);
                ads.SetAdsRemoved();
                Service.EventManager.SendEvent(new RemoveAdsPurchasedEvent());
                return ApplyResult.Full(delta);
            default:
                return ApplyResult.None(ChangeReasons.Unregistered);
        }
    }

    /// <summary>Called in every frame; ends a run whose time is up.</summary>
    public void Tick(EconomyService economy)
    {
        if (!m_tick.Next() || RunMinutes <= 0 || RunEndMs <= 0 || NowMs() < RunEndMs) return;
        string source = EconomySources.TimedExpired(GameResourceType.TimedNoAds);
        var end = DateTimeOffset.FromUnixTimeMilliseconds(RunEndMs).UtcDateTime;
        economy.TrySpend(GameResourceType.TimedNoAds, RunMinutes, TimedRun.Closing(source, end));
    }
}
