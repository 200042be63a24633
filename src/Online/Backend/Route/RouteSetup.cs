using Engine.Device;

namespace DorvoBrumo.Backend;

/// <summary>Makes the route from the settings and from what the last run has stored, and reports where it leads.</summary>
static class RouteSetup
{
    const string UseRelayPrefsKey = "qeb_backend_use_relay";
    const string ForceRelayPrefsKey = "qeb_backend_force_relay";

    public static BackendRoute Create(string url, Action<string> log)
    {
        var route = new BackendRoute(
            url, BackendConfig.GetRelayUrl(), Preferences.GetInt(UseRelayPrefsKey) == 1,
            Preferences.GetInt(ForceRelayPrefsKey) == 1, BackendConfig.RelayFallbackEnabled, BackendConfig.StallSeconds);
        route.HostChanged += (onRelay, reason) =>
        {
            log($"Route: now the {BackendRoute.NameOf(onRelay)} host ({reason}) — {route.Describe()}.");
            SendAnalytics(onRelay, reason);
        };
        route.ServerAnswerChanged += useRelay => StoreSwitch(UseRelayPrefsKey, useRelay);
        log($"Route: {route.Describe()}, relay url='{route.RelayHubUrl}'.");
        if (route.UsesRelay) SendAnalytics(true, route.Forced ? "debug" : "server");
        return route;
    }

    /// <summary>For the next start.</summary>
    public static void StoreForced(bool isForced) => StoreSwitch(ForceRelayPrefsKey, isForced);

    static void StoreSwitch(string key, bool isOn)
    {
        Preferences.SetInt(key, isOn ? 1 : 0);
        Preferences.Save();
    }

    static void SendAnalytics(bool onRelay, string reason)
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
}
