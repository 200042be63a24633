using System.Text.Json;
using Core.Analytics.Offers;
using Core.Economy;

namespace Core.Shop;

/// <summary>What the player does within a cycle.</summary>
public static partial class ShopAdOfferAnalytics
{
    /// <summary>The status of a tap that leads to a video.</summary>
    public const string Requested = "requested";

    const string Placement = "shop";

    static string? s_openSource, s_impressionEventId;

    public static bool ShownThisOpening { get; private set; }

    static long CooldownMs => (long)(ShopAdOffer.CooldownSeconds * 1000);

    static long? NextReadyMs =>
        ShopAdOffer.NextReadyUtc is { Ticks: > 0 } time ? new DateTimeOffset(time).ToUnixTimeMilliseconds() : null;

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
