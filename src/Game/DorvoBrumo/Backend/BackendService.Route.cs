using Engine.Device;

namespace DorvoBrumo.Backend;

/// <summary>Keeps the hub on the host that the route has chosen, and tells the route when that host stalls.</summary>
public sealed partial class BackendService
{
    const string UseRelayPrefsKey = "qeb_backend_use_relay";
    const string ForceRelayPrefsKey = "qeb_backend_force_relay";

    bool m_rehosting;

    /// <summary>The connection that has been counted as stalled; each counts once.</summary>
    int m_hubStalledConnection = -1;

    /// <summary>A debug switch, which the next start remembers.</summary>
    public bool ForceRelay
    {
        get => Route?.Forced ?? false;
        set
        {
            StoreSwitch(ForceRelayPrefsKey, value);
            Route?.SetForced(value);
        }
    }

    bool IsHubOnOldHost => m_hub != null && m_hub.Settings.Url != Route!.HubUrl;

    static void StoreSwitch(string key, bool isOn)
    {
        Preferences.SetInt(key, isOn ? 1 : 0);
        Preferences.Save();
    }

    static void SendRouteAnalytics(bool onRelay, string reason)
    {
        string network = Platform.Network.Reachability switch
        {
            Reachability.Carrier => "cellular",
            Reachability.Local => "wifi",
            _ => "none",
        };
        TalvenAnalytics.SendEvent(
            new BackendRouteAnalyticsEvent(BackendRoute.NameOf(onRelay), reason, network, TalvenPluginsAndroid.GetMccMnc() ?? ""));
    }

    BackendRoute CreateRoute()
    {
        var route = new BackendRoute(
            m_url, BackendConfig.GetRelayUrl(), Preferences.GetInt(UseRelayPrefsKey) == 1,
            Preferences.GetInt(ForceRelayPrefsKey) == 1, BackendConfig.RelayFallbackEnabled, BackendConfig.StallSeconds);
        route.HostChanged += OnRouteHostChanged;
        route.ServerAnswerChanged += useRelay => StoreSwitch(UseRelayPrefsKey, useRelay);
        LogInfo($"Route: {route.Describe()}, relay url='{route.RelayHubUrl}'.");
        if (route.UsesRelay) SendRouteAnalytics(true, route.Forced ? "debug" : "server");
        return route;
    }

    void OnRouteHostChanged(bool onRelay, string reason)
    {
        LogInfo($"Route: now the {BackendRoute.NameOf(onRelay)} host ({reason}) — {Route!.Describe()}.");
        SendRouteAnalytics(onRelay, reason);
    }

    void RehostIfStale()
    {
        if (IsHubOnOldHost && !m_rehosting && !IsConnecting && !SwitchInProgress) Fire(RehostAsync());
    }

    async Task RehostAsync()
    {
        m_rehosting = true;
        LogInfo($"Route: reconnecting on {Route!.HubUrl} (the hub was on {m_hub!.Settings.Url}).");
        try
        {
            await ReconnectAsync();
        }
        catch (Exception e)
        {
            Log.Warning($"[BackendService] Route: reconnecting on the new host failed ({Describe(e)}) — trying again shortly.");
            Fire(DelayedReconnectAsync(5));
        }
        finally
        {
            m_rehosting = false;
        }
    }

    void WatchHubStall()
    {
        if (m_hubConnection == m_hubStalledConnection || !IsConnected) return;
        if (m_hub!.QuietWhileWaiting is not { } quiet || quiet < Route!.StallTimeout) return;
        m_hubStalledConnection = m_hubConnection;
        Log.Warning($"[BackendService] No answer from '{m_hub.Settings.Url}' for {quiet.TotalSeconds:0}s while a call waits — "
            + "counted as a stall.");
        Route.ReportStall(BackendRoute.Channel.Hub, m_hubOnRelay);
    }
}
