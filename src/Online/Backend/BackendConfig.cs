namespace DorvoBrumo.Backend;

/// <summary>The settings of the server connection. Each is read at every use, so remote changes apply at once.</summary>
public static class BackendConfig
{
    const string UrlKey = "backend_url";
    const string DevelopmentUrlKey = "backend_url_dev";

    public static bool Enabled => Config.Get("backend_enabled", true);

    /// <summary>Whether to fall back to the relay when the main host stalls, without the server having asked for it.</summary>
    public static bool RelayFallbackEnabled => Config.Get("backend_relay_fallback", false);

    public static int StallSeconds => Config.Get("backend_stall_seconds", 10);

    public static string GameId => Config.Get("backend_game_id", "cannon-brumo");

    public static bool EventsEnabled => Config.Get("backend_events_enabled", false);

    public static string EventInstanceId => Config.Get("backend_event_instance_id", "");

    public static bool UseMessagePack => Config.Get("backend_msgpack", true);

    public static bool WebSocketsOnly => Config.Get("backend_ws_only", true);

    public static int LeaderboardMinRefreshSeconds => Config.Get("backend_leaderboard_min_refresh", 120);

    public static int LeaderboardSnapshotCadenceMinutes => Config.Get("backend_leaderboard_cadence_minutes", 30);

    public static int LeaderboardSnapshotReadyDelaySeconds => Config.Get("backend_leaderboard_ready_delay_seconds", 60);

    static string? s_chosenUrl;

    static BackendConfig() => Engine.Loop.FreshStart.Add(static () => s_chosenUrl = null);

    static bool IsDevelopment => ApplicationEnvironment.GetEnvironment() == BackendEnvironment.Development;

    /// <summary>Overrides the server's address for this run. Call before the services start.</summary>
    public static void UseServer(string address)
    {
        s_chosenUrl = address;
        Config.Set(UrlKey, address, ConfigFlags.DontSave);
        Config.Set(DevelopmentUrlKey, address, ConfigFlags.DontSave);
    }

    /// <summary>The address of the main hub; empty for none.</summary>
    public static string GetUrl(string assetDefault) => s_chosenUrl is { } chosen ? chosen :
        IsDevelopment ? ReadAddress(DevelopmentUrlKey, "") : ReadAddress(UrlKey, assetDefault);

    /// <summary>The address of the relay, a second route to the same server; empty for none.</summary>
    public static string GetRelayUrl() => ReadAddress(IsDevelopment ? "backend_relay_url_dev" : "backend_relay_url", "");

    /// <summary>Tokens are sent there, so it must be encrypted unless it lies on this machine.</summary>
    public static bool IsSafeAddress(string address) => WebAddress.IsSafe(address);

    static string ReadAddress(string key, string missing)
    {
        string address = Config.Get(key, missing);
        if (address.Length == 0 || IsSafeAddress(address)) return address;
        Log.Warning($"[Backend] The address '{address}' of {key} is ignored: expected https, or http on this machine.");
        return "";
    }
}
