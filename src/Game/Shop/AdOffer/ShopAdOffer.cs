using System.Globalization;
using System.Text.Json.Serialization;
using Core.Economy;
using Core.Events;
using Core.LiveOps;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using Engine.Device;
using Engine.Loop;
using Engine.Maths;

namespace Core.Shop;

/// <summary>The shop's free tile: a video for one prize drawn by weight, and then a long cooldown.</summary>
public static class ShopAdOffer
{
    public const string OfferType = "shop_ad_offer";
    public const string ConfigKey = "shop_ad_offer_config";

    /// <summary>Ticks of UTC, as text.</summary>
    const string LastWatchedKey = "shop_ad_offer_last_watched_utc";

    const double MaxCooldownSeconds = 360_000_000;

    static readonly LiveOpsDocument<ShopAdOfferConfigDto> s_document = new(ConfigKey, "[ShopAdOffer]");
    static ShopAdOfferAnalytics.Snapshot? s_request;

    public static event Action? Changed;

    public static ShopAdOfferConfigDto? Config => s_document.Doc;

    public static bool IsVisible => Ineligible() == null;

    public static bool IsReady => UtcNow >= NextReadyUtc;

    public static bool IsRequestPending => s_request != null;

    public static double CooldownSeconds =>
        Math.Min(Config?.CooldownSeconds is >= 0 and var seconds ? seconds : ShopAdOfferConfigDto.DefaultCooldownSeconds,
            MaxCooldownSeconds);

    /// <summary>When the cooldown ends; the minimum date if no video has been watched, or nobody can tell when.</summary>
    public static DateTime NextReadyUtc =>
        long.TryParse(Foundation.Config.Get(LastWatchedKey, ""), CultureInfo.InvariantCulture, out long ticks)
        && ticks > 0 && ticks <= DateTime.MaxValue.AddSeconds(-MaxCooldownSeconds).Ticks
            ? new DateTime(ticks, DateTimeKind.Utc).AddSeconds(CooldownSeconds)
            : DateTime.MinValue;

    public static TimeSpan TimeLeft => IsReady ? TimeSpan.Zero : NextReadyUtc - UtcNow;

    static DateTime UtcNow => Time.UtcNow.UtcDateTime;

    /// <summary>Why the player doesn't see the offer, as an analytics value; null if they do.</summary>
    public static string? Ineligible()
    {
        if (BackendService.Instance.IsConfigured && !BackendService.Instance.RemoteConfig.IsReady) return "unknown";
        if (Config is not { Enabled: true } config) return "disabled";
        if (!config.HasValidReward) return "no_valid_reward";
        return config.UseOfflinePayerState && IAPService.Instance.History.HasEverPurchased ? "payer" : null;
    }

    /// <summary>Once, when the services have been created.</summary>
    public static void ListenFromLaunch()
    {
        Foundation.Config.AddListener<string>(ConfigKey, static (_, _) => Reconsider(), invokeImmediately: false);
        ShopNotificationBadge.Register(OfferType, static () => IsVisible && IsReady);
        ShopAdOfferAnalytics.Init();
    }

    public static void DebugResetCooldown()
    {
        Foundation.Config.Delete(LastWatchedKey);
        ShopAdOfferAnalytics.OnDebugReset();
        Listeners.Notify(Changed);
    }

    /// <summary>Called after the settings or the save have changed.</summary>
    internal static void Reconsider()
    {
        if (Config is { Enabled: true, HasValidReward: false })
            Log.Warning($"[ShopAdOffer] {ConfigKey} has no prize that this version knows, so the video isn't offered.");
        Listeners.Notify(Changed);
        ShopAdOfferAnalytics.Evaluate();
    }

    /// <summary>Older versions kept the time on the device only.</summary>
    internal static void MigrateFromPlayerPrefs()
    {
        if (!Preferences.Has(LastWatchedKey)) return;
        if (string.IsNullOrEmpty(Foundation.Config.Get(LastWatchedKey, ""))) SetLastWatched(Preferences.GetText(LastWatchedKey));
        Preferences.Delete(LastWatchedKey);
        Preferences.Save();
    }

    static void SetLastWatched(string ticks) => Foundation.Config.Set(LastWatchedKey, ticks, ConfigFlags.Synced);

    /// <param name="onDone">Told whether the video was watched, after the reveal if there is one.</param>
    /// <returns>False if no video was started.</returns>
    public static bool TryWatch(int? slotIndex, int optionsCount, Action<bool>? onDone)
    {
        if (IsRequestPending || UIController.Instance == null) return false;
        string attemptId = Guid.NewGuid().ToString("N");
        if (ShopAdOfferAnalytics.SendWatchClicked(attemptId, slotIndex, optionsCount) != ShopAdOfferAnalytics.Requested)
            return false;
        s_request = ShopAdOfferAnalytics.TakeSnapshot(attemptId);
        WatchAsync(UIController.Instance, s_request, onDone).Forget();
        return true;
    }

    static async Promise WatchAsync(UIController hub, ShopAdOfferAnalytics.Snapshot request, Action<bool>? onDone)
    {
        bool isRewarded = false, isRevealing = false;
        PoolRow? prize = null;
        try
        {
            await hub.WatchRewardedAdAsync(OfferType, [], OnEarned, request.AdAttemptId);
            if (prize == null) return;
            Reveal(hub, prize, request, onDone);
            isRevealing = true;
        }
        finally
        {
            s_request = null;
            ShopAdOfferAnalytics.Evaluate();
            if (!isRevealing) onDone?.Invoke(isRewarded);
        }

        void OnEarned()
        {
            isRewarded = true;
            if (PickReward(request.Pool) is not { } row) return;
            Grant(row, request);
            prize = row;
        }
    }

    static void Grant(PoolRow row, ShopAdOfferAnalytics.Snapshot request)
    {
        string grantId = GrantIds.New();
        var transaction = EconomyTransaction.For(EconomySources.Offer(OfferType), PaymentMethod.Ad)
            .WithSourceId(0).WithOffer(OfferType, request.Ctx.InstanceId)
            .WithGrant(grantId).WithAnnouncement(AnnouncementSource.ResultClaim);

        // The prize's minutes start when the player has claimed it.
        using (TimedRewards.DeferActivation())
        {
            SetLastWatched(UtcNow.Ticks.ToString(CultureInfo.InvariantCulture));
            EconomyService.Instance.Grant([row.Reward], transaction);
            PaidUnseen.Add([row.Reward]);
        }

        ShopAdOfferAnalytics.OnClaimed(request, row, grantId);
        Listeners.Notify(Changed);
    }

    static void Reveal(UIController hub, PoolRow row, ShopAdOfferAnalytics.Snapshot request, Action<bool>? onDone)
    {
        bool isClaimed = false;
        var closeView = ShopAdOfferAnalytics.OpenResults(request, row.Index);
        hub.ShowShopResults(PaidUnseen.Take(), () => isClaimed = true, () =>
        {
            closeView(isClaimed);

            // Within a level the player is back at the popup that opened the shop.
            if (hub.MainUI.IsActive && !hub.IsAnyBlockingUIShown) Service.EventManager.SendEvent(new ShopOpenRequestEvent());
            onDone?.Invoke(true);
        });
    }

    /// <summary>
    /// The valid prizes. Their whole percents add up to 100: the largest remainders get what rounding down leaves over.
    /// </summary>
    public static List<PoolRow> Pool(ShopAdOfferConfigDto? config)
    {
        var valid = (config?.Rewards ?? []).Index().Where(static entry => entry.Item is { IsValid: true }).ToList();
        long total = valid.Sum(static entry => (long)entry.Item!.Weight);
        var rows = valid.ConvertAll(entry =>
            new PoolRow(
                entry.Index, Reward.From(entry.Item!.ToShopReward()), entry.Item.Weight, (int)(entry.Item.Weight * 100L / total)));
        var roundedUp = rows.OrderByDescending(row => row.Weight * 100L % total)
            .Take(100 - rows.Sum(static row => row.ChancePct)).ToList();
        return rows.ConvertAll(row => roundedUp.Contains(row) ? row with { ChancePct = row.ChancePct + 1 } : row);
    }

    public static PoolRow? PickReward(List<PoolRow> pool)
    {
        int total = int.CreateSaturating(pool.Sum(static row => (long)row.Weight));
        if (total <= 0) return null;
        long roll = Rng.Shared.Range(0, total);
        return pool.Find(row => (roll -= row.Weight) < 0);
    }

    public static (List<Reward> Rewards, List<string> Chances) GetOdds()
    {
        var pool = Pool(Config);
        return (pool.ConvertAll(static row => row.Reward), pool.ConvertAll(static row => $"{row.ChancePct}%"));
    }

    /// <param name="Index">Its place in the settings' list, invalid entries counted.</param>
    public sealed record PoolRow(int Index, Reward Reward, int Weight, int ChancePct);
}

/// <summary>The settings of the shop's free video.</summary>
public sealed class ShopAdOfferConfigDto
{
    public const double DefaultCooldownSeconds = 86_400;

    [JsonPropertyName("enabled")] public bool Enabled { get; set; }

    /// <summary>Players who have bought something on this device don't see it.</summary>
    [JsonPropertyName("use_offline_payer_state")] public bool UseOfflinePayerState { get; set; } = true;

    [JsonPropertyName("cooldown_seconds")] public double CooldownSeconds { get; set; } = DefaultCooldownSeconds;

    [JsonPropertyName("rewards")] public List<ShopAdOfferRewardDto?>? Rewards { get; set; }

    [JsonPropertyName("version")] public string? Version { get; set; }

    [JsonIgnore] public bool HasValidReward => Rewards?.Exists(static reward => reward is { IsValid: true }) == true;
}

/// <summary>One prize of the shop's free video.</summary>
public sealed class ShopAdOfferRewardDto
{
    [JsonPropertyName("id")] public string? Id { get; set; }

    [JsonPropertyName("amount")] public long Amount { get; set; }

    [JsonPropertyName("weight")] public int Weight { get; set; }

    [JsonIgnore]
    public bool IsValid =>
        Amount > 0 && Weight > 0 && ShopProductRegistrar.TryGetResourceType(Id, out var type) && !RewardTypes.IsAdRemoval(type);

    public ShopReward ToShopReward() =>
        new() { Type = ShopProductRegistrar.TryGetResourceType(Id, out var type) ? type : GameResourceType.Coin, Amount = Amount };
}
