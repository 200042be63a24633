using AppsFlyerSupport;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Referrals.Analytics;
using Engine.Loop;
using Foundation.WorkScheduling;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Referrals;
using static DorvoBrumo.Referrals.ReportReferralAttributionJob;

namespace DorvoBrumo.Referrals;

/// <summary>Who has invited this player, and whom they have invited. All of it is kept on disk for the next start.</summary>
public sealed class ReferralService : Service<ReferralService>, IPlayerSaveReloadable
{
    public const string ProgressSentTokensKey = "invite_friend_progress_sent_tokens";
    public const string DefaultSource = "appsflyer";

    const string ProgressSentKeyPrefix = "invite_friend_progress_sent";
    const string LastAttributionEventKey = "invite_friend_attribution_last_sent";
    const string RefereesFetchedThroughKey = "referees_fetched_through";
    const string DebugAdditionalInviteCountKey = "debug_referral_additional_invite_count";
    const int MaxRefereesFetch = 1000;
    const int MaxSecondsForAttribution = 30;
    const float ShareCooldownSeconds = 1;

    readonly List<ReferralAttribution> m_refereeAttributions = [];

    bool m_attributionFetched, m_isFetchingAttribution, m_loggedNullAttributionResponse;
    bool m_isFetchingReferees, m_loggedNullRefereesResponse;
    bool m_isShareInProgress;
    string? m_lastReportedOpenedLink;

    /// <summary>Incremented at each account change; answers to an earlier account's requests are dropped.</summary>
    int m_cacheGeneration;

    public event Action? StateChanged;

    public event Action<ReferralReferrerProfile>? ReferrerProfileUpdated;

    /// <summary>The server has pushed news of a friend.</summary>
    public event Action<ReferralAttribution>? AttributionUpdated;

    /// <summary>Raised with the condition, except for friends who had completed it when the list was first fetched.</summary>
    public event Action<ReferralAttribution, string>? RefereeConditionCompleted;

    /// <summary>The invitation has been handed to the system.</summary>
    public event Action? InviteShared;

    public override int ExecutionOrder => -40;

    /// <summary>Null if nobody has invited this player.</summary>
    public ReferralAttribution? Attribution { get; private set; }

    public ReferralReferrerProfile? ReferrerProfile { get; private set; }

    /// <summary>The friends whom this player has invited; the latest change comes first.</summary>
    public IReadOnlyList<ReferralAttribution> RefereeAttributions => m_refereeAttributions;

    public static int DebugAdditionalInviteCount => Config.Get(DebugAdditionalInviteCountKey, 0, ConfigFlags.Default);

    public static string? LastDeepLinkReferrerId => LastInvite?.ReferrerId;

    /// <summary>The conditions whose completion was reported, each with its attribution.</summary>
    public static string ProgressSentTokens => Config.Get(ProgressSentTokensKey, "");

    /// <summary>
    /// The latest change that an answer has brought. Pushes don't count: what a failed request has missed may be older than they are.
    /// </summary>
    static DateTime RefereesFetchedThrough
    {
        get => new(Config.Get(RefereesFetchedThroughKey, 0L), DateTimeKind.Utc);
        set => Config.Set(RefereesFetchedThroughKey, value.Ticks);
    }

    static string PlayerId => PlayerSaveOwner.Id;

    static bool IsConnected => BackendService.Instance.IsConnected;

    static AppsFlyerInviteReferral? LastInvite => AppsFlyerManager.Instance.LastInviteReferral;

    LocalCache<ReferralAttribution> AttributionCache => field ??= new("referral_attribution");

    LocalCache<ReferralReferrerProfile> ReferrerProfileCache => field ??= new("referral_referrer_profile");

    LocalCache<ReferralAttribution> RefereeCache => field ??= new("referee_attributions");

    /// <summary>The level that an invited player has to reach.</summary>
    public static int TargetLevel(ReferralAttribution? attribution, int conditionLevels) =>
        conditionLevels + Math.Max(1, attribution?.LevelAtAttribution ?? 1);

    public static bool TryParseInviteLink(string? url, out string? host, out string? oneLinkId, out string? referralId)
    {
        host = oneLinkId = referralId = null;
        if (!Uri.TryCreate(url, UriKind.Absolute, out var uri)) return false;
        string[] path = uri.AbsolutePath.Trim('/').Split('/');
        (host, oneLinkId, referralId) = (uri.Host, path[0], path.ElementAtOrDefault(1));
        return oneLinkId == AppsFlyerManager.InviteOneLinkId
            && (host == AppsFlyerManager.InviteCustomDomain || host == AppsFlyerManager.InviteOneLinkDomain);
    }

    public override void OnCreate()
    {
        PersistentJobService.Register<ReportReferralAttributionJob>(nameof(ReportReferralAttributionJob));
        App.LinkOpened += link => ReportInviteLinkOpened(link, coldStart: false);
        ReportInviteLinkOpened(App.LaunchLink, coldStart: true);
    }

    public override void OnLateCreate()
    {
        // Without a server the caches aren't opened, so the assemblies of their records aren't loaded.
        if (!BackendService.Instance.IsConfigured) return;
        Attribution = AttributionCache.GetAll().FirstOrDefault();
        ReferrerProfile = ReferrerProfileCache.GetAll().FirstOrDefault();
        LoadReferees();

        Config.AddListener<int>(PlayerLevel.Key, (_, _) => TrySendInviteFriendProgress(), invokeImmediately: false);
        BackendService.Instance.Connected += FetchAll;
        BackendService.Instance.ReferralAttributionUpdated += OnReferralAttributionUpdated;
        SubscribeToAppsFlyerAsync().Forget();
        FetchAll();
    }

    public void OnPlayerSaveReset()
    {
        ClearAccountCaches();
        Listeners.Notify(StateChanged);
        FetchAll();
    }

    public void ClearCache()
    {
        ClearAccountCaches();
        Config.Set(LastAttributionEventKey, "");
        Listeners.Notify(StateChanged);
    }

    public bool IsAttributedToCurrentPlayer() =>
        !string.IsNullOrWhiteSpace(Attribution?.Id)
        && (string.IsNullOrWhiteSpace(Attribution.ReferredPlayerId) || Attribution.ReferredPlayerId == PlayerId);

    public async Promise<ReferralAttribution?> FetchAttributionAsync()
    {
        if (m_isFetchingAttribution || !IsConnected) return Attribution;
        m_isFetchingAttribution = true;
        int generation = m_cacheGeneration;
        try
        {
            var answer = await BackendService.Instance.GetReferralAttributionAsync().ToPromise();
            if (generation != m_cacheGeneration) return Attribution;
            if (answer != null) OnAttributionReported(answer.Attribution, answer.Referrer);
            else LogNullResponseOnce(ref m_loggedNullAttributionResponse, "GetReferralAttribution");
            return Attribution;
        }
        finally
        {
            if (generation == m_cacheGeneration) m_isFetchingAttribution = false;
        }
    }

    public void OnAttributionReported(ReferralAttribution? attribution, ReferralReferrerProfile? referrer)
    {
        (Attribution, m_attributionFetched) = (attribution, true);
        AttributionCache.Clear();
        if (!string.IsNullOrWhiteSpace(attribution?.Id)) AttributionCache.CreateOrUpdate(attribution.Id, attribution);
        SetReferrerProfile(referrer);
        TrySendInviteFriendProgress();
        Listeners.Notify(StateChanged);
    }

    /// <summary>The same verdict isn't reported twice in a row.</summary>
    public void SendAttributionAnalytics(ReportReferralAttributionJob job, ReportReferralAttributionResponseDto response)
    {
        string verdict = string.Join('|',
            PlayerId, response.Attribution?.ReferrerPlayerId ?? job.ReferrerPlayerId,
            NormalizeChannel(job.Channel), response.Status, response.Attribution?.Id,
            response.Accepted, job.IsDeferred);
        if (verdict == Config.Get(LastAttributionEventKey, "", ConfigFlags.Default))
        {
            Log.Message("[ReferralService] invite_friend_attribution not re-sent: identical verdict already reported "
                + $"(status={response.Status}).");
            return;
        }

        TalvenAnalytics.SendEvent(new InviteFriendAttributionAnalyticsEvent(job, response, PlayerId));
        Config.Set(LastAttributionEventKey, verdict);
    }

    public int GetCompletedCount(string? condition)
    {
        if (string.IsNullOrWhiteSpace(condition)) return 0;
        int count = condition == InviteFriendsConfig.Current?.Condition ? DebugAdditionalInviteCount : 0;
        foreach (var referee in m_refereeAttributions)
        {
            if (HasCompleted(referee, condition)) count++;
        }

        return count;
    }

    public void SetDebugAdditionalInviteCount(int count)
    {
        Config.Set(DebugAdditionalInviteCountKey, Math.Max(0, count));
        Listeners.Notify(StateChanged);
    }

    public void AddDebugAdditionalInviteCount(int count) => SetDebugAdditionalInviteCount(count + DebugAdditionalInviteCount);

    /// <summary>Asks for all when none is known: the file that remembers them may have been lost.</summary>
    public Promise<List<ReferralAttribution>> FetchRefereeUpdatesAsync() =>
        FetchRefereeAttributionsAsync(MaxRefereesFetch, m_refereeAttributions.Count > 0 ? RefereesFetchedThrough : null);

    /// <param name="updatedAfter">Without it the whole list is replaced.</param>
    public async Promise<List<ReferralAttribution>> FetchRefereeAttributionsAsync(int limit, DateTime? updatedAfter = null)
    {
        if (m_isFetchingReferees || !IsConnected) return [.. m_refereeAttributions];
        m_isFetchingReferees = true;
        int generation = m_cacheGeneration;
        try
        {
            var cursor = updatedAfter ?? DateTime.MinValue;
            var answer = await BackendService.Instance.GetRefereeAttributionsAsync(Math.Clamp(limit, 1, MaxRefereesFetch), cursor)
                .ToPromise();
            if (generation != m_cacheGeneration) return [.. m_refereeAttributions];
            if (answer != null) TakeReferees(answer.Attributions ?? [], cursor);
            else LogNullResponseOnce(ref m_loggedNullRefereesResponse, "GetRefereeAttributions");
            return [.. m_refereeAttributions];
        }
        finally
        {
            if (generation == m_cacheGeneration) m_isFetchingReferees = false;
        }
    }

    public void ReportInviteLinkOpened(string url, bool coldStart)
    {
        if (url == m_lastReportedOpenedLink || !TryParseInviteLink(url, out string? host, out string? oneLinkId, out string? id))
            return;
        m_lastReportedOpenedLink = url;
        Log.Message($"[ReferralService] Invite link opened (cold_start={coldStart}): {url}");
        ReportWhenReadyAsync().Forget();

        async Promise ReportWhenReadyAsync()
        {
            while (!AnalyticsManager.IsFullyReady) await Promise.Wait(0.1f);
            TalvenAnalytics.SendEvent(new InviteLinkOpenedAnalyticsEvent(url, host, oneLinkId, id, coldStart, PlayerId));
        }
    }

    public async Promise EnqueueJobAsync(AppsFlyerInviteReferral? referral)
    {
        if (referral is not { HasReferrer: true }) return;
        while (string.IsNullOrWhiteSpace(PlayerId)) await Promise.Wait(1);
        if (referral is { IsDeferred: true, IsFirstLaunch: false } && IsAttributedToCurrentPlayer())
        {
            Log.Message("[ReferralService] Re-delivered install conversion data skipped: already attributed. "
                + $"attribution={Attribution!.Id}, referrer={Attribution.ReferrerPlayerId}, data_referrer={referral.ReferrerId}");
            return;
        }

        var job = From(referral);
        string key = GetKey(job.ReferrerPlayerId, job.Channel);
        if (PersistentJobService.Instance.JobExists(key))
        {
            Log.Message("[ReferralService] Referral attribution job already pending for "
                + $"channel={NormalizeChannel(job.Channel)}.");
            return;
        }

        PersistentJobService.Instance.AddJob(job, key);
        Log.Message(
            $"[ReferralService] Scheduled referral attribution job. referrer={job.ReferrerPlayerId}, source={job.Source}");
    }

    public void ResetAttributionStateForDebug()
    {
        var invite = LastInvite;
        if (invite != null) PersistentJobService.Instance.RemoveJob(GetKey(invite.ReferrerId, invite.Channel));
        ClearCache();
        Log.Message("[ReferralService] Referral attribution state reset; " + (invite != null
            ? $"re-reporting last deep link. referrer={invite.ReferrerId}, channel={NormalizeChannel(invite.Channel)}"
            : "no deep link seen this session, the next link open reports fresh."));
        OnInviteReferralReceived(invite);
    }

    /// <summary>Makes a link and hands it to the system.</summary>
    /// <param name="buildMessage">Makes the text around the link.</param>
    public async Promise ShareInviteLinkAsync(
        string? channel, Func<string, string> buildMessage, string? previewTitle, int totalInvites, int claimedSteps)
    {
        ArgumentNullException.ThrowIfNull(buildMessage);
        if (m_isShareInProgress)
        {
            Log.Warning("[ReferralService] Invite sharing is already in progress. channel=" + channel);
            return;
        }

        m_isShareInProgress = true;
        try
        {
            var data = await InviteLinks.GenerateInviteLinkDataAsync(channel);
            string message = buildMessage(data.InviteLink);
            Log.Message($"[ReferralService] Sharing invite link. channel={data.Channel}, link={data.InviteLink}, "
                + $"referral_id={data.ReferralId}");
            TalvenPluginsCommon.ShareText(
                message, string.IsNullOrWhiteSpace(previewTitle) ? InviteLinks.InviteShareDescription : previewTitle);
            TalvenAnalytics.SendEvent(new InviteFriendShareAnalyticsEvent(data, totalInvites, claimedSteps));
            Listeners.Notify(InviteShared);
            await Promise.Wait(ShareCooldownSeconds);
        }
        finally { m_isShareInProgress = false; }
    }

    static bool HasCompleted(ReferralAttribution referee, string? condition) =>
        !string.IsNullOrWhiteSpace(condition) && referee.Progressions?.GetValueOrDefault(condition) >= 1;

    void FetchAll()
    {
        FetchAttributionAsync().Forget();
        FetchRefereeUpdatesAsync().Forget();
    }

    void TakeReferees(List<ReferralAttribution> changed, DateTime cursor)
    {
        // A push may have overtaken the answer.
        var newest = changed.OfType<ReferralAttribution>().Select(referee =>
            m_refereeAttributions.Find(known => known.Id == referee.Id && known.UpdatedAt > referee.UpdatedAt) ?? referee);
        var completed = ApplyRefereeAttributions([.. newest], isFullReload: cursor == DateTime.MinValue);
        RefereesFetchedThrough = changed.OfType<ReferralAttribution>().Select(static referee => referee.UpdatedAt).Append(cursor).Max();
        Announce(completed);
    }

    void SetReferrerProfile(ReferralReferrerProfile? referrer)
    {
        if (string.IsNullOrWhiteSpace(referrer?.PlayerId)) return;
        ReferrerProfile = referrer;
        ReferrerProfileCache.Clear();
        ReferrerProfileCache.CreateOrUpdate(referrer.PlayerId, referrer);
        Listeners.Notify(ReferrerProfileUpdated, referrer);
    }

    void TrySendInviteFriendProgress()
    {
        if (PlayerSaveService.IsMirroring) return;
        if (InviteFriendsConfig.Current is not { ConditionLevel: > 0, Condition: { } condition } config) return;
        if (Attribution is not { } attribution)
        {
            if (!m_attributionFetched) FetchAttributionAsync().Forget();
            return;
        }

        if (string.IsNullOrWhiteSpace(attribution.Id) || string.IsNullOrWhiteSpace(attribution.ReferrerPlayerId)) return;
        if (PlayerLevel.Value < TargetLevel(attribution, config.ConditionLevel)) return;

        string token = $"{condition}:{attribution.Id}";
        var tokens =
            new SortedSet<string>(ProgressSentTokens.Split('|', StringSplitOptions.RemoveEmptyEntries), StringComparer.Ordinal);

        // Older builds kept a setting for each token.
        if (tokens.Add(token) && !Config.Get($"{ProgressSentKeyPrefix}:{token}", false, ConfigFlags.Default))
            TalvenAnalytics.SendEvent(new InviteFriendProgressAnalyticsEvent(condition, attribution));
        string merged = string.Join('|', tokens);
        if (merged != ProgressSentTokens) Config.Set(ProgressSentTokensKey, merged, ConfigFlags.Synced);
    }

    void ClearAccountCaches()
    {
        m_cacheGeneration++;
        m_isFetchingReferees = m_attributionFetched = m_isFetchingAttribution = false;
        (Attribution, ReferrerProfile) = (null, null);
        AttributionCache.Clear();
        ReferrerProfileCache.Clear();
        ClearReferees();
        RefereesFetchedThrough = DateTime.MinValue;
    }

    void LogNullResponseOnce(ref bool wasLogged, string call)
    {
        if (!wasLogged) Log.Warning($"[ReferralService] {call} returned no usable response; keeping cached state.");
        wasLogged = true;
    }

    void LoadReferees()
    {
        m_refereeAttributions.AddRange(RefereeCache.GetAll());
        SortRefereeAttributions();
    }

    void ClearReferees()
    {
        m_refereeAttributions.Clear();
        RefereeCache.Clear();
    }

    void SortRefereeAttributions() => m_refereeAttributions.Sort(static (a, b) => b.UpdatedAt.CompareTo(a.UpdatedAt));

    void OnReferralAttributionUpdated(ReferralAttribution? referee)
    {
        if (string.IsNullOrWhiteSpace(referee?.Id)) return;
        var completed = ApplyRefereeAttributions([referee], isFullReload: false);
        Listeners.Notify(AttributionUpdated, referee);
        Announce(completed);
    }

    /// <returns>Those who have newly completed the condition.</returns>
    List<ReferralAttribution> ApplyRefereeAttributions(List<ReferralAttribution> arrived, bool isFullReload)
    {
        string? condition = InviteFriendsConfig.Current?.Condition;
        List<ReferralAttribution> known = isFullReload ? [.. m_refereeAttributions] : m_refereeAttributions, completed = [];
        if (isFullReload) ClearReferees();
        foreach (var referee in arrived.Where(static each => !string.IsNullOrWhiteSpace(each?.Id)))
        {
            var previous = known.Find(each => each.Id == referee.Id);
            m_refereeAttributions.RemoveAll(each => each.Id == referee.Id);
            m_refereeAttributions.Add(referee);
            RefereeCache.CreateOrUpdate(referee.Id, referee);
            if (HasCompleted(referee, condition) && (previous != null ? !HasCompleted(previous, condition) : !isFullReload))
                completed.Add(referee);
        }

        SortRefereeAttributions();
        return completed;
    }

    void Announce(List<ReferralAttribution> completed)
    {
        foreach (var referee in completed)
            Listeners.Notify(RefereeConditionCompleted, referee, InviteFriendsConfig.Current?.Condition ?? "");
        Listeners.Notify(StateChanged);
    }

    async Promise SubscribeToAppsFlyerAsync()
    {
        for (int i = 0; i < MaxSecondsForAttribution && !AppsFlyerManager.HasInstance; i++) await Promise.Wait(1);
        if (!AppsFlyerManager.HasInstance)
        {
            Log.Warning("[ReferralService] AppsFlyerManager was not available. Referral callbacks will not be subscribed.");
            return;
        }

        AppsFlyerManager.Instance.InviteReferralReceived += OnInviteReferralReceived;
        OnInviteReferralReceived(LastInvite);
    }

    void OnInviteReferralReceived(AppsFlyerInviteReferral? referral) => EnqueueJobAsync(referral).Forget();
}
