using Core.Analytics.Offers;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using Engine.Device;
using Engine.Loop;

namespace Core.Shop;

/// <summary>
/// Reports the free video like every other offer. A cycle starts when the video is ready for a player who may see it, and ends with
/// its prize or when the player no longer may; it lasts over restarts.
/// </summary>
public static partial class ShopAdOfferAnalytics
{
    const string CycleIndexKey = "shop_ad_offer_cycle_index";
    const string CycleIdKey = "shop_ad_offer_cycle_id";
    const string CycleOpenKey = "shop_ad_offer_cycle_open";

    static bool s_debugReset;
    static DateTime s_waitingFor;

    static ShopAdOfferAnalytics() => FreshStart.Add(static () =>
        (s_debugReset, s_waitingFor, s_openSource, s_impressionEventId, ShownThisOpening) = (false, default, null, null, false));

    public static bool Open
    {
        get => Config.Get(CycleOpenKey, false);
        private set
        {
            Config.Set(CycleOpenKey, value, ConfigFlags.Synced);
            GlobalSave.SaveToDisk();
        }
    }

    /// <summary>Null before the first cycle.</summary>
    public static long? CycleIndex => Config.Get(CycleIndexKey, -1) is >= 0 and var index ? index : null;

    public static void Init() => HookAsync().Forget();

    public static OfferContext Context() => new(
        ShopAdOffer.OfferType, Config.Get<string>(CycleIdKey),
        ShopAdOffer.Config?.Version is { Length: > 0 } version ? "shop_ad_offer_v" + version : null);

    /// <summary>Starts or ends a cycle where that is due. It can be called at any time.</summary>
    public static void Evaluate()
    {
        try
        {
            string? reason = ShopAdOffer.Ineligible();
            if (reason == "unknown" || ShopAdOffer.IsRequestPending) return;
            if (Open && s_debugReset) Settle(Context(), CycleIndex, "cancelled");
            else if (Open && reason != null) Expire(reason);
            if (Open || reason != null) return;
            if (ShopAdOffer.IsReady) StartCycle();
            else if (s_waitingFor != ShopAdOffer.NextReadyUtc) WaitAsync(ShopAdOffer.NextReadyUtc).Forget();
        }
        catch (Exception exception) { Log.Exception(exception); }
    }

    public static void OnDebugReset()
    {
        s_debugReset = true;
        Evaluate();
    }

    static OfferCustomParams Custom(long? cycleIndex) => OfferCustomParams.Create().AddNullable("cycle_index", cycleIndex);

    static async Promise HookAsync()
    {
        const float PatienceSeconds = 30;
        await Promise.WaitUntil(static () => Service.IsInitialized, PatienceSeconds);
        ShopAdOffer.MigrateFromPlayerPrefs();
        MigrateFromPlayerPrefs();
        PlayerSaveService.Instance.ResetCompleted += ShopAdOffer.Reconsider;
        BackendService.Instance.RemoteConfig.Ready += Evaluate;
        IAPService.Instance.Purchased += static _ => Evaluate();
        App.FocusChanged += static hasFocus =>
        {
            if (hasFocus) Evaluate();
        };
        Evaluate();
    }

    /// <summary>A newer wait replaces an older one.</summary>
    static async Promise WaitAsync(DateTime readyAt)
    {
        s_waitingFor = readyAt;
        await Promise.WaitUntil(readyAt, static at => s_waitingFor != at || (Time.UtcNow.UtcDateTime - at).TotalSeconds >= 0.5);
        if (s_waitingFor != readyAt) return;
        s_waitingFor = default;
        Evaluate();
    }

    static void StartCycle()
    {
        Config.Set(CycleIndexKey, (int)(CycleIndex + 1 ?? 0), ConfigFlags.Synced);
        Config.Set(CycleIdKey, ShopOfferSurface.NewShowingId(), ConfigFlags.Synced);
        Open = true;
        OfferAnalytics.SendStarted(Context(), Custom(CycleIndex)
            .Add("cooldown_ms", CooldownMs)
            .Add("pool_json", PoolJson(ShopAdOffer.Pool(ShopAdOffer.Config))).Add("debug", s_debugReset));
        s_debugReset = false;
    }

    static void Expire(string reason)
    {
        OfferAnalytics.SendExpired(Context(), Custom(CycleIndex).Add("end_reason", reason));
        Settle(Context(), CycleIndex, "expired");
    }

    static void Settle(OfferContext offer, long? cycleIndex, string reason)
    {
        OfferAnalytics.SendSettled(offer, reason, 0, Custom(cycleIndex));
        Open = false;
    }

    /// <summary>Older versions kept the cycle on the device only.</summary>
    static void MigrateFromPlayerPrefs()
    {
        string[] keys = [CycleIndexKey, CycleIdKey, CycleOpenKey];
        if (!keys.Any(Preferences.Has)) return;
        if (string.IsNullOrEmpty(Config.Get<string>(CycleIdKey)))
        {
            if (Preferences.Has(CycleIndexKey)) Config.Set(CycleIndexKey, Preferences.GetInt(CycleIndexKey), ConfigFlags.Synced);
            if (Preferences.Has(CycleIdKey)) Config.Set(CycleIdKey, Preferences.GetText(CycleIdKey), ConfigFlags.Synced);
            Open = Preferences.GetInt(CycleOpenKey) == 1;
        }

        foreach (string key in keys) Preferences.Delete(key);
        Preferences.Save();
    }
}
