using AppsFlyerSupport;
using DorvoBrumo.Retention;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Players;

namespace DorvoBrumo.Backend;

/// <summary>The server's attribution of this install. It arrives with the player, as a push, or on request.</summary>
public sealed class InstallAttribution(BackendService backend)
{
    internal const string ConnectSource = "player payload (connect)";
    internal const string PushSource = "OnAttributionResolved push";

    const string PollSource = "attribution poll";
    const int MmpIdFirstLaunchWaitMs = 5000;
    const int AttributionPollFirstDelaySeconds = 60;
    const int AttributionPollIntervalSeconds = 30;
    const int AttributionPollDeadlineSeconds = 300;
    const int AttributionPollMaxInstallAgeHours = 1;

    bool m_attributionPolling;

    public event Action<PlayerAttribution>? AttributionReceived;

    public PlayerAttribution? LastAttribution { get; private set; }

    public string LastAttributionSource { get; private set; } = "";

    /// <summary>
    /// Without an SDK that assigns install ids, as on a desktop, neither the id nor an attribution is waited for.
    /// </summary>
    static bool HasAttributionSdk => AppsFlyerManager.AppsflyerId != null;

    internal static string MmpId => Config.Get(AppsFlyerManager.MmpIdConfigKey, "");

    /// <summary>The server matches the install by this id, which its SDK reports a moment after the first start.</summary>
    internal async Task WaitForMmpIdAsync(CancellationToken cancellationToken)
    {
        const string Header = HubSettings.MmpIdHeader;
        const int StepMs = 100;
        if (MmpId.Length > 0 || !HasAttributionSdk)
        {
            backend.LogInfo(MmpId.Length > 0
                ? $"[MMP] id ready immediately (stored): {MmpId} — sending {Header}."
                : $"[MMP] no attribution SDK — connecting without {Header}.");
            return;
        }

        int waited = 0;
        for (; MmpId.Length == 0 && waited < MmpIdFirstLaunchWaitMs; waited += StepMs)
            await BackendClock.Delay(StepMs / 1000.0, cancellationToken);
        if (MmpId.Length > 0)
        {
            backend.LogInfo($"[MMP] id ready after waiting {waited}ms for the AppsFlyer SDK: {MmpId} — sending {Header}.");
            return;
        }

        Log.Warning($"[BackendService] [MMP] id NOT available after {waited}ms — connecting WITHOUT {Header}; "
            + "backend matching happens on a later session instead.");
    }

    internal void Take(PlayerAttribution attribution, string source)
    {
        bool isNewSegment = (LastAttribution?.Segment ?? "") != (attribution.Segment ?? "");
        (LastAttribution, LastAttributionSource) = (attribution, source);
        backend.LogInfo($"[MMP] backend attribution via {source}: status={attribution.Status} segment={attribution.Segment} "
            + $"campaign='{attribution.Campaign}' network='{attribution.MediaSource}' "
            + $"conversionType={attribution.ConversionType} resolvedAt={attribution.ResolvedAt:O}");
        // Settings and offers depend on the segment. A connect fetches both anyway.
        if (source != ConnectSource) backend.MainContext.Post(() => RefreshForSegment(attribution.Segment, isNewSegment));
        Listeners.Notify(AttributionReceived, attribution);
    }

    internal void MaybeStartPoll()
    {
        if (m_attributionPolling || LastAttribution != null || !HasAttributionSdk)
        {
            backend.LogInfo($"[MMP] poll not armed: polling={m_attributionPolling} haveAttribution={LastAttribution != null} "
                + $"sdk={HasAttributionSdk}.");
            return;
        }

        double firstLaunchMs = Config.Get(RetentionAnalyticsService.FirstLaunchMsKey, 0.0);
        double hours = (TimeUtility.UnixMilliseconds - firstLaunchMs) / TimeSpan.MillisecondsPerHour;
        if (firstLaunchMs > 0 && hours > AttributionPollMaxInstallAgeHours)
        {
            backend.LogInfo($"[MMP] poll not armed: install is {hours:F1}h old (limit {AttributionPollMaxInstallAgeHours}h) "
                + "— no verdict is coming for it.");
            return;
        }

        backend.LogInfo($"[MMP] attribution poll armed: first check in {AttributionPollFirstDelaySeconds}s, "
            + $"then every {AttributionPollIntervalSeconds}s until {AttributionPollDeadlineSeconds}s.");
        backend.Fire(PollAttributionAsync());
    }

    void RefreshForSegment(string? segment, bool isNew)
    {
        backend.RefreshRemoteConfig();
        if (!isNew || !backend.IsConnected) return;
        backend.LogInfo($"[MMP] segment '{segment}' resolved — refreshing the shop");
        backend.RefreshShop();
    }

    async Task PollAttributionAsync()
    {
        m_attributionPolling = true;
        try
        {
            int elapsed = AttributionPollFirstDelaySeconds;
            await BackendClock.Delay(elapsed, App.ExitToken);
            for (; elapsed <= AttributionPollDeadlineSeconds; elapsed += AttributionPollIntervalSeconds)
            {
                if (LastAttribution != null || await FindsAttributionAsync(elapsed)) return;
                await BackendClock.Delay(AttributionPollIntervalSeconds, App.ExitToken);
            }

            backend.LogInfo("Attribution poll window closed without a verdict — the next connect's player fetch covers it.");
        }
        finally
        {
            m_attributionPolling = false;
        }
    }

    async Task<bool> FindsAttributionAsync(int elapsedSeconds)
    {
        var answer = await backend.CallAsync("GetPlayer (attribution poll)", hub => hub.GetPlayer(new GetPlayerDto()));
        if (answer?.Player is not { } player) return false;
        backend.TakePlayer(player);
        if (player.Attribution == null) return false;
        backend.LogInfo($"[MMP] attribution poll found the verdict after ~{elapsedSeconds}s "
            + "(the live notification did not arrive — fallback did its job).");
        Take(player.Attribution, PollSource);
        return true;
    }
}
