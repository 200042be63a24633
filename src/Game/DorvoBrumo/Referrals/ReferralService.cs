using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Referrals.Analytics;
using Engine.Loop;
using Foundation.WorkScheduling;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace DorvoBrumo.Referrals;

/// <summary>Who has invited this player, and whom they have invited. All of it is kept on disk for the next start.</summary>
public sealed partial class ReferralService : Service<ReferralService>, IPlayerSaveReloadable
{
    public const string ProgressSentTokensKey = "invite_friend_progress_sent_tokens";

    const string ProgressSentKeyPrefix = "invite_friend_progress_sent";
    const string LastAttributionEventKey = "invite_friend_attribution_last_sent";

    [Authored] IntVariable m_currentLevel = null!;

    bool m_attributionFetched, m_isFetchingAttribution, m_loggedNullAttributionResponse;

    /// <summary>Incremented at each account change; answers to an earlier account's requests are dropped.</summary>
    int m_cacheGeneration;

    public event Action? StateChanged;

    public event Action<ReferralReferrerProfile>? ReferrerProfileUpdated;

    public override int ExecutionOrder => -40;

    /// <summary>Null if nobody has invited this player.</summary>
    public ReferralAttribution? Attribution { get; private set; }

    public ReferralReferrerProfile? ReferrerProfile { get; private set; }

    /// <summary>The conditions whose completion was reported, each with its attribution.</summary>
    public static string ProgressSentTokens => Config.Get(ProgressSentTokensKey, "");

    static string? PlayerId => BackendService.Instance.PlayerId;

    static bool IsConnected => BackendService.Instance.IsConnected;

    LocalCache<ReferralAttribution> AttributionCache => field ??= new("referral_attribution");

    LocalCache<ReferralReferrerProfile> ReferrerProfileCache => field ??= new("referral_referrer_profile");

    /// <summary>The level that an invited player has to reach.</summary>
    public static int TargetLevel(ReferralAttribution? attribution, int conditionLevels) =>
        conditionLevels + Math.Max(1, attribution?.LevelAtAttribution ?? 1);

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

        Config.AddListener<int>(m_currentLevel.ConfigName, (_, _) => TrySendInviteFriendProgress(), invokeImmediately: false);
        BackendService.Instance.Connected += FetchAll;
        BackendService.Instance.ReferralAttributionUpdated += OnReferralAttributionUpdated;
        SubscribeToAppsFlyerAsync().Forget();
        FetchAll();
    }

    public void OnPlayerSaveReset()
    {
        ClearAccountCaches();
        StateChanged?.Invoke();
        FetchAll();
    }

    public void ClearCache()
    {
        ClearAccountCaches();
        Config.Set(LastAttributionEventKey, "");
        StateChanged?.Invoke();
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
        StateChanged?.Invoke();
    }

    /// <summary>The same verdict isn't reported twice in a row.</summary>
    public void SendAttributionAnalytics(ReportReferralAttributionJob job, ReportReferralAttributionResponseDto response)
    {
        string verdict = string.Join('|',
            PlayerId ?? "", response.Attribution?.ReferrerPlayerId ?? job.ReferrerPlayerId,
            ReportReferralAttributionJob.NormalizeChannel(job.Channel), response.Status, response.Attribution?.Id,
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

    void FetchAll()
    {
        FetchAttributionAsync().Forget();
        FetchRefereeUpdatesAsync().Forget();
    }

    void SetReferrerProfile(ReferralReferrerProfile? referrer)
    {
        if (string.IsNullOrWhiteSpace(referrer?.PlayerId)) return;
        ReferrerProfile = referrer;
        ReferrerProfileCache.Clear();
        ReferrerProfileCache.CreateOrUpdate(referrer.PlayerId, referrer);
        ReferrerProfileUpdated?.Invoke(referrer);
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
        if (m_currentLevel.Value < TargetLevel(attribution, config.ConditionLevel)) return;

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
    }

    void LogNullResponseOnce(ref bool wasLogged, string call)
    {
        if (!wasLogged) Log.Warning($"[ReferralService] {call} returned no usable response; keeping cached state.");
        wasLogged = true;
    }
}
