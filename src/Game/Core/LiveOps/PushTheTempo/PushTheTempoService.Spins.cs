using Core.Shop;
using DorvoBrumo.IAP;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The free spin and the bought ones. One that is bought when no board can take it is carried to the next.</summary>
public sealed partial class PushTheTempoService
{
    public const string PendingPaidSpinsKey = "push_the_tempo_pending_paid_spins";

    const int RememberedDeliveries = 32;

    public int PaidSpinCount => Math.Max(0, SpinCount - (State.FreeSpinUsed ? 1 : 0));

    public bool IsNextSpinFree => HasEvent && !State.FreeSpinUsed;

    public bool CanSpin => HasActiveEvent && RemainingTileCount > 0;

    public bool CanPurchaseSpin => CanSpin && !IsNextSpinFree;

    public int PendingPaidSpins
    {
        get => Math.Max(0, Config.Get(PendingPaidSpinsKey, 0));
        private set => Config.Set(PendingPaidSpinsKey, value, ConfigFlags.Synced);
    }

    public string GetNextSpinProductId() =>
        HasEvent && !IsNextSpinFree ? PushTheTempoConfig.ProductIdForSpin(State.RoundProductIds, PaidSpinCount + 1) : "";

    public float GetNextSpinFallbackPriceUSD() => ShopProductRegistrar.FindRow(GetNextSpinProductId())?.PriceUSD ?? 0;

    public bool IsCommittedSpinFree(int winIndex) => HasEvent && winIndex == 0 && State.FreeSpinUsed;

    public string GetCommittedSpinProductId(int winIndex) => HasEvent && winIndex >= 0 && !IsCommittedSpinFree(winIndex)
        ? PushTheTempoConfig.ProductIdForSpin(State.RoundProductIds, State.FreeSpinUsed ? winIndex : winIndex + 1)
        : "";

    public bool CommitFreeSpin()
    {
        if (!CanSpin || !IsNextSpinFree)
        {
            Log.Warning($"{LogTag} free spin refused — "
                + (CanSpin ? "this event's free spin is already used." : "no live event or no tile left."));
            return false;
        }

        CommitSpin(isFree: true, productId: null);
        RaiseChanged();
        return true;
    }

    /// <summary>Every spin product is worth one spin, also after the board's end as long as that isn't settled.</summary>
    /// <returns>Whether it was spun now.</returns>
    public bool OnSpinPurchaseGranted(string? productId, PurchaseDelivery? delivery)
    {
        string? obstacle = !HasEvent ? "no_event" : State.Settled ? "settled" : RemainingTileCount == 0 ? "board_complete" : null;
        using (GlobalSave.BeginStep())
        {
            if (!RememberDelivery(delivery?.GrantId)) return false;
            if (obstacle == null) CommitSpin(isFree: false, productId);
            else CarryOrphanedPurchase(productId, delivery, obstacle);
        }

        if (obstacle == null && delivery is { IsRestore: false }) ReportPurchase(delivery);
        RaiseChanged();
        return obstacle == null;
    }

    /// <returns>False for a repeated delivery.</returns>
    bool RememberDelivery(string? grantId)
    {
        if (string.IsNullOrEmpty(grantId)) return true;
        if (State.DeliveredGrantIds.Contains(grantId)) return false;
        State.DeliveredGrantIds = [.. State.DeliveredGrantIds.Append(grantId).TakeLast(RememberedDeliveries)];
        return true;
    }

    void CommitSpin(bool isFree, string? productId)
    {
        State.WonTileIndices.Add(ResolveNextTileIndex());
        State.FreeSpinUsed |= isFree;
        Save();
        ReportSpin(isFree, productId);
    }

    void CarryOrphanedPurchase(string? productId, PurchaseDelivery? delivery, string reason)
    {
        PendingPaidSpins++;
        Save();
        Log.Warning($"{LogTag} purchase of '{productId}' arrived with no board to roll on ({reason}) — "
            + $"carried to the next event ({PendingPaidSpins} pending).");
        ReportCarried(productId, delivery, reason);
    }

    void RollPendingPaidSpins()
    {
        int rolled = IsUnsettled && PendingPaidSpins > 0 ? Math.Min(PendingPaidSpins, RemainingTileCount) : 0;
        if (rolled == 0) return;
        using (GlobalSave.BeginStep())
        {
            PendingPaidSpins -= rolled;
            for (int i = 0; i < rolled; i++) CommitSpin(isFree: false, "carried");
        }

        Log.Message($"{LogTag} {rolled} carried paid spin(s) rolled on event '{EventId}'.");
        RaiseChanged();
    }
}
