using System.Text.Json;
using Core.Analytics.Offers;
using Core.Economy;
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
public static class ShopAdOfferAnalytics
{
    /// <summary>The status of a tap that leads to a video.</summary>
    public const string Requested = "requested";

    const string CycleIndexKey = "shop_ad_offer_cycle_index";
    const string CycleIdKey = "shop_ad_offer_cycle_id";
    const string CycleOpenKey = "shop_ad_offer_cycle_open";
    const string Placement = "shop";

    static bool s_debugReset;
    static DateTime s_waitingFor;
    static string? s_openSource, s_impressionEventId;

    public static bool Open
    {
        get => Config.Get(CycleOpenKey, false);
        private set => Config.Set(CycleOpenKey, value, ConfigFlags.Synced);
    }

    /// <summary>Null before the first cycle.</summary>
    public static long? CycleIndex => Config.Get(CycleIndexKey, -1) is >= 0 and var index ? index : null;

    public static bool ShownThisOpening { get; private set; }

    static long CooldownMs => (long)(ShopAdOffer.CooldownSeconds * 1000);

    static long? NextReadyMs =>
        ShopAdOffer.NextReadyUtc is { Ticks: > 0 } time ? new DateTimeOffset(time).ToUnixTimeMilliseconds() : null;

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

    public static void OnShopOpened(string openSource) =>
        (s_openSource, s_impressionEventId, ShownThisOpening) = (openSource, null, false);

    /// <param name="becameReady">The cooldown has ended while the tile was in view.</param>
    public static void SendShown(bool becameReady, int? slotIndex, int optionsCount)
    {
        if (becameReady) Evaluate();
        var custom = Custom(CycleIndex).Add("cooling_down", !ShopAdOffer.IsReady).Add("shop_open_source", s_openSource);
        if (!ShopAdOffer.IsReady) custom.Add("cooldown_ms", CooldownMs).AddNullable("next_ready_ms", NextReadyMs);
        string trigger = becameReady ? "schedule" : s_openSource == "home" ? "manual" : "auto";
        s_impressionEventId = OfferAnalytics.SendShown(Context(), Placement, trigger, slotIndex, optionsCount, custom);
        ShownThisOpening = true;
    }

    /// <returns><see cref="Requested"/>, or why there will be no video.</returns>
    public static string SendWatchClicked(string adAttemptId, int? slotIndex, int optionsCount)
    {
        Evaluate();
        string status = !ShopAdOffer.IsVisible ? "ineligible" : !ShopAdOffer.IsReady ? "cooldown" : Requested;
        var custom = Custom(CycleIndex).Add("impression_event_id", s_impressionEventId).Add("request_status", status);
        OfferAnalytics.SendButtonClicked(Context(), Placement, "watch", adAttemptId, slotIndex, optionsCount, custom);
        return status;
    }

    public static Snapshot TakeSnapshot(string adAttemptId) =>
        new(adAttemptId, Context(), CycleIndex, ShopAdOffer.Pool(ShopAdOffer.Config));

    public static void OnClaimed(Snapshot snapshot, ShopAdOffer.PoolRow row, string grantId)
    {
        var custom = Custom(snapshot.CycleIndex)
            .Add("claim_method", "ad").Add("reward_index", row.Index)
            .Add("pool_json", PoolJson(snapshot.Pool)).AddNullable("next_ready_ms", NextReadyMs);
        OfferAnalytics.SendStepClaimed(
            snapshot.Ctx, 0, "free", OfferItems.FromRewards([row.Reward]), isAutoClaim: false, grantId, custom,
            snapshot.AdAttemptId);
        Settle(snapshot.Ctx, snapshot.CycleIndex, "all_steps_claimed");
    }

    /// <returns>A callback that reports the view's end; its argument says whether the prize was claimed.</returns>
    public static Action<bool> OpenResults(Snapshot snapshot, int rewardIndex) =>
        OpenView("results", snapshot.Ctx, snapshot.CycleIndex, rewardIndex);

    /// <inheritdoc cref="OpenResults"/>
    public static Action<bool> OpenTooltip() => OpenView("main", Context(), CycleIndex, null);

    static Action<bool> OpenView(string viewType, OfferContext offer, long? cycleIndex, int? rewardIndex)
    {
        string viewId = ShopOfferSurface.NewShowingId();
        OfferAnalytics.SendViewOpen(offer, viewType, Describe());
        return isClaimed =>
            OfferAnalytics.SendViewClose(offer, viewType, Describe().Add("close_method", isClaimed ? "claim" : "hidden"));

        OfferCustomParams Describe()
        {
            var custom = Custom(cycleIndex).Add("view_id", viewId);
            return rewardIndex is { } index ? custom.Add("reward_index", index) : custom;
        }
    }

    static string PoolJson(List<ShopAdOffer.PoolRow> pool) => JsonSerializer.Serialize(pool.Select(static row => new
    {
        reward_index = row.Index,
        item = ResourceNames.Of(row.Reward.Type),
        amount = row.Reward.Amount,
        weight = row.Weight,
        chance_pct = row.ChancePct,
    }));

    /// <summary>The offer as it was at the tap: settings that arrive during the video don't change its prize.</summary>
    public sealed record Snapshot(string AdAttemptId, OfferContext Ctx, long? CycleIndex, List<ShopAdOffer.PoolRow> Pool);
}
