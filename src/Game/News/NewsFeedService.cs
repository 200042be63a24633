using Core.Economy;
using Core.Events;
using Core.LiveOps;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.News;

/// <summary>
/// The account's news from the server: gifts, which wait here until the player claims them, and commands of the support. The feed
/// is fetched at each connect, and later pushes are merged into it.
/// </summary>
public sealed class NewsFeedService : Service<NewsFeedService>, IPlayerSaveReloadable
{
    /// <summary>The claimed gifts. They are part of the cloud save, so that each is paid once per account.</summary>
    const string ClaimedKey = "news_claimed";

    readonly HashSet<(string Id, NewsFeedRules.Verdict)> m_loggedSkips = [];
    List<NewsRewardItem> m_pending = [];
    List<NewsItemDto>? m_feed;
    string? m_feedOwner;
    PushCommandRunner m_commands = null!;
    bool m_isFetching, m_fetchesAgain;
    bool m_isLedgerUnreadable;

    /// <summary>Not raised by a claim; its caller handles the change itself.</summary>
    public event Action? PendingChanged;

    [Authored] public bool EnableLogs { get; set; } = true;

    /// <summary>The oldest first.</summary>
    public IReadOnlyList<NewsRewardItem> Pending => m_pending;

    public bool HasPending => m_pending.Count > 0;

    /// <summary>The save on this device is that of the account whose news these are, and isn't about to be replaced.</summary>
    public bool CanClaim =>
        !m_isLedgerUnreadable && m_feedOwner != null && m_feedOwner == PlayerSaveService.OwnerId && !Backend.SwitchInProgress
        && PlayerSaveService.Instance is var save && !save.IsResetPending && !save.IsSwitchResetPending && !save.IsResetting;

    static BackendService Backend => BackendService.Instance;

    public override void OnCreate()
    {
        base.OnCreate();
        m_commands = new PushCommandRunner(
            LiveIds, Trace, static text => Log.Warning("[NewsFeedService] " + text), static exception => Log.Exception(exception));
        Backend.Connected += Fetch;
        Backend.NewsReceived += OnNewsPushed;
        PlayerSaveService.Instance.ResetCompleted += OnSaveResetCompleted;
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        if (m_feed == null) Fetch();
    }

    public void OnPlayerSaveReset()
    {
        if (Backend.PlayerId != m_feedOwner)
        {
            Trace($"Save reset to another account ({m_feedOwner ?? "none"} -> {Backend.PlayerId}): dropping its feed.");
            (m_feed, m_feedOwner) = (null, null);
        }

        Rebuild("save reset");
    }

    public HashSet<string> LiveIds() => [.. (m_feed ?? []).Select(static record => record.Id)];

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

    void OnSaveResetCompleted()
    {
        if (m_feed == null)
        {
            Fetch();
            return;
        }

        Rebuild("save reset completed");
        m_commands.Offer(m_feed, m_feedOwner);
    }

    void Fetch()
    {
        m_fetchesAgain = m_isFetching;
        if (!m_isFetching && Backend.IsConnected) FetchAsync().Forget();
    }

    async Promise FetchAsync()
    {
        m_isFetching = true;
        try
        {
            do
            {
                m_fetchesAgain = false;
                string? owner = Backend.PlayerId;
                if (await Backend.GetNewsFeedAsync() is not { } feed) return;
                if (string.IsNullOrEmpty(owner) || owner != Backend.PlayerId)
                    Trace("Feed answer arrived for another account; dropped.");
                else TakeFeed([.. feed.OfType<NewsItemDto>()], owner);
            }
            while (m_fetchesAgain && Backend.IsConnected);
        }
        catch (Exception e) { Log.Warning("[NewsFeedService] News task failed: " + e.GetBaseException().Message); }
        finally { m_isFetching = false; }
    }

    void TakeFeed(List<NewsItemDto> feed, string owner)
    {
        (m_feed, m_feedOwner) = (feed, owner);
        Trace($"Feed: {feed.Count} live item(s) for {owner}.");
        Rebuild("feed");
        m_commands.Offer(feed, owner);
    }

    void OnNewsPushed(NewsItemDto? record)
    {
        if (string.IsNullOrEmpty(record?.Id)) return;
        m_fetchesAgain = m_isFetching; // that answer may be older
        string? owner = Backend.PlayerId;
        var feed = owner == m_feedOwner ? m_feed : null;
        feed?.RemoveAll(known => known.Id == record.Id);
        feed?.Insert(0, record);
        if (PushCommandRules.IsPushCommand(record))
        {
            Trace($"Pushed {record.Id} (push_command) for {owner ?? "no account"}.");
            m_commands.Offer([record], owner);
        }
        else if (feed != null)
        {
            Trace($"Pushed {record.Id} ('{record.Topic}') folded into the feed.");
            Rebuild("push");
        }
        else
        {
            Trace($"Pushed {record.Id} ('{record.Topic}') arrived before this account's feed was read; the fetch in progress "
                + "will return it.");
        }
    }

    void Rebuild(string reason)
    {
        m_pending = [];
        if (m_feed != null)
        {
            if (LoadLedger() is { } ledger) m_pending = NewsFeedRules.Pending(m_feed, ledger.Contains, Resolve, LogSkipped);
            else
                Log.Error(
                    $"[NewsFeedService] {ClaimedKey} is unreadable — no news reward is shown or granted until it is fixed.");
        }

        Trace($"Pending after {reason}: {m_pending.Count} item(s).");
        Listeners.Notify(PendingChanged);
        MenuFlows.Enqueue<NewsRewardSequence>();
    }

    static GameResourceType? Resolve(string rewardId)
    {
        var type = GameResourceType.Life;
        bool isKnown = rewardId == "life"
            || (ShopProductRegistrar.TryGetResourceType(rewardId, out type) && type != GameResourceType.NoAds);
        return isKnown && EconomyService.Instance.IsRegistered(type) ? type : null;
    }

    void LogSkipped(NewsItemDto record, NewsFeedRules.Verdict verdict, string? unknownId)
    {
        if (!m_loggedSkips.Add((record.Id, verdict))) return;
        if (verdict == NewsFeedRules.Verdict.OtherTopic)
            Trace($"Item {record.Id} has topic '{record.Topic}', which this build has no handler for — left alone.");
        else if (verdict == NewsFeedRules.Verdict.Empty)
            Log.Warning($"[NewsFeedService] Reward item {record.Id} has nothing readable to grant — left unclaimed.");
        else if (verdict == NewsFeedRules.Verdict.UnknownReward)
            Log.Warning($"[NewsFeedService] Item {record.Id} carries reward '{unknownId}', which this build can't grant — left "
                + "unclaimed for a later build.");
    }

    void Pay(NewsRewardItem item, NewsClaimLedger ledger)
    {
        ledger.Add(item.Id, item.ExpiresAtEpochSeconds);
        ledger.Prune(Time.UtcNow.ToUnixTimeSeconds(), LiveIds());
        Config.Set(ClaimedKey, ledger.Serialize(), ConfigFlags.Synced);
        if (item.Grants.Count > 0)
        {
            EconomyService.Instance.Grant(item.Grants, EconomyTransaction.For("news", PaymentMethod.Admin).WithSourceId(item.SendId)
                .WithGrant(NewsFeedRules.GrantIdFor(item.Id)).WithGameGuid(null).WithAnnouncement(AnnouncementSource.ResultClaim));
        }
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

    static string Describe(List<Reward> rewards) =>
        string.Join(", ", rewards.Select(static reward => $"{reward.Type} x{reward.Amount}").DefaultIfEmpty("nothing"));

    void Trace(string text)
    {
        if (EnableLogs) Log.Message($"[NewsFeedService] {text}");
    }
}
