using Core.Lives;
using DorvoBrumo.Ads;

namespace Core.Analytics;

/// <summary>
/// Supplies the player's balances to analytics. Events written on another thread get the main thread's last snapshot.
/// </summary>
public static class CoreBalanceProvider
{
    static int s_mainThreadId;

    /// <summary>Boxed, so that another thread never reads a torn value.</summary>
    static object? s_lastMainThreadSnapshot;

    public static void Install()
    {
        s_mainThreadId = Environment.CurrentManagedThreadId;
        s_lastMainThreadSnapshot = null;
        AnalyticsBalanceFields.Provider = Read;
    }

    public static BalanceSnapshot Read()
    {
        bool isMainThread = Environment.CurrentManagedThreadId == s_mainThreadId;
        if (!isMainThread && Volatile.Read(ref s_lastMainThreadSnapshot) is BalanceSnapshot last) return last;
        var snapshot = Take();
        if (isMainThread) Volatile.Write(ref s_lastMainThreadSnapshot, snapshot);
        return snapshot;
    }

    static BalanceSnapshot Take()
    {
        var lives = LifeService.Instance;
        var balances = AnalyticsBalanceFields.Default() with
        {
            UserLives = lives.Lives,
            UserLivesUnlimitedLeft = (lives.UnlimitedRemainingMs + 59_999) / 60_000,
            UserNoAds = AppLovinMaxService.Instance.AdsRemovedByPurchase ? 1 : 0,
        };
        foreach (var service in Service.Services)
        {
            if (service is IBalanceSource source) balances = source.AddTo(balances);
        }

        return balances;
    }
}
