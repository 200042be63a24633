using System.Globalization;
using Core.Economy;
using Core.Events;

namespace Core.Shop;

/// <summary>From the tap to the end of the reveal.</summary>
public static partial class ShopAdOffer
{
    static ShopAdOfferAnalytics.Snapshot? s_request;

    public static bool IsRequestPending => s_request != null;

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

        // One save step, so that the cooldown never starts without its prize.
        using (GlobalSave.BeginStep())
        {
            SetLastWatched(UtcNow.Ticks.ToString(CultureInfo.InvariantCulture));
            EconomyService.Instance.Grant([row.Reward], transaction);
        }

        ShopAdOfferAnalytics.OnClaimed(request, row, grantId);
        Changed?.Invoke();
    }

    static void Reveal(UIController hub, PoolRow row, ShopAdOfferAnalytics.Snapshot request, Action<bool>? onDone)
    {
        bool isClaimed = false;
        var closeView = ShopAdOfferAnalytics.OpenResults(request, row.Index);
        hub.ShowShopResults([row.Reward], () => isClaimed = true, () =>
        {
            closeView(isClaimed);

            // Within a level the player is back at the popup that opened the shop.
            if (hub.MainUI.IsActive && !hub.IsAnyBlockingUIShown) Service.EventManager.SendEvent(new ShopOpenRequestEvent());
            onDone?.Invoke(true);
        });
    }
}
