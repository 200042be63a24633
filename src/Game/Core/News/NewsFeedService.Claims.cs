using Core.Economy;
using Core.Events;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend.Save;
using Engine.Loop;

namespace Core.News;

/// <summary>A gift is paid once per account: the ledger of claims is part of the cloud save.</summary>
public sealed partial class NewsFeedService
{
    const string ClaimedKey = "news_claimed";

    bool m_isLedgerUnreadable;

    /// <summary>The save on this device is that of the account whose news these are, and isn't about to be replaced.</summary>
    public bool CanClaim =>
        !m_isLedgerUnreadable && m_feedOwner != null && m_feedOwner == Backend.PlayerId && !Backend.SwitchInProgress
        && PlayerSaveService.Instance is var save && !save.IsResetPending && !save.IsSwitchResetPending && !save.IsResetting;

    /// <returns>False if nothing was paid.</returns>
    public bool Claim(NewsRewardItem wanted)
    {
        if (m_pending.Find(each => each.Id == wanted.Id) is not { } item) return false;
        if (!CanClaim)
        {
            Log.Warning(
                $"[NewsFeedService] Claim of {item.Id} refused: the save on this phone is not the account's to write right now.");
            return false;
        }

        if (LoadLedger() is not { } ledger) return false;
        if (ledger.Contains(item.Id))
        {
            Rebuild("already claimed");
            return false;
        }

        Pay(item, ledger);
        Trace($"Claimed {item.Id}: {Describe(item.Grants)}{(item.AnnouncesNoAds ? " + no_ads (server-granted)" : "")}.");
        m_pending.Remove(item);
        if (item.AnnouncesNoAds) ApplyServerNoAdsAsync().Forget();
        return true;
    }

    static string Describe(List<Reward> rewards) =>
        string.Join(", ", rewards.Select(static reward => $"{reward.Type} x{reward.Amount}").DefaultIfEmpty("nothing"));

    void Pay(NewsRewardItem item, NewsClaimLedger ledger)
    {
        using var step = GlobalSave.BeginStep();
        ledger.Add(item.Id, item.ExpiresAtEpochSeconds);
        ledger.Prune(Time.UtcNow.ToUnixTimeSeconds(), LiveIds());
        Config.Set(ClaimedKey, ledger.Serialize(), ConfigFlags.Synced);
        if (item.Grants.Count > 0)
        {
            EconomyService.Instance.Grant(item.Grants, EconomyTransaction.For("news", PaymentMethod.Admin).WithSourceId(item.SendId)
                .WithGrant(NewsFeedRules.GrantIdFor(item.Id)).WithGameGuid(null).WithAnnouncement(AnnouncementSource.ResultClaim));
        }

        GlobalSave.SaveToDisk();
    }

    /// <summary>Null if it can't be read.</summary>
    NewsClaimLedger? LoadLedger()
    {
        var ledger = NewsClaimLedger.Parse(
            Config.Get(ClaimedKey, ""), error =>
                Log.Exception(new InvalidDataException($"[NewsFeedService] {ClaimedKey} could not be read.", error)));
        m_isLedgerUnreadable = !ledger.IsReadable;
        return ledger.IsReadable ? ledger : null;
    }

    async Promise ApplyServerNoAdsAsync()
    {
        await Backend.RefreshPlayerAsync();
        bool isPresent = Backend.HasEntitlement("no_ads");
        Trace($"no_ads announced by news: entitlement {(isPresent ? "present" : "not on the player yet")}.");
        if (!isPresent) return;
        AppLovinMaxService.Instance.HideBanner();
        EventManager.SendEvent(new RemoveAdsPurchasedEvent());
    }
}
