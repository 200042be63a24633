namespace DorvoBrumo.Backend;

/// <summary>
/// The settings of the server connection, and its address. Settings are read at every use, so remote changes apply at once; the
/// address is none of them.
/// </summary>
public static class BackendConfig
{
    /// <summary>Shipped addresses, beside that of <see cref="BackendService.Url"/>. Empty for none.</summary>
    const string RelayUrl = "", DevelopmentUrl = "", DevelopmentRelayUrl = "";

    static (string Address, string RelayAddress)? s_chosen;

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

    /// <summary>Tells servers apart, by their hosts. Empty for the one that ships with the game, whatever its address.</summary>
    public static string ServerName => s_chosen is { } chosen ? new Uri(chosen.Address).Host : "";

    static bool IsDevelopment => ApplicationEnvironment.GetEnvironment() == BackendEnvironment.Development;

    /// <summary>
    /// Takes the place of all shipped addresses for this run. Call before the services start. Nothing else does: a setting may come
    /// from a save or a server, and whoever names the address gets the player's login.
    /// </summary>
    public static void UseServer(string address, string relayAddress = "") => s_chosen = (address, relayAddress);

    /// <summary>The address of the main hub; empty for none.</summary>
    /// <param name="assetDefault">The one that ships with the game.</param>
    public static string GetUrl(string assetDefault) =>
        s_chosen?.Address ?? RequireSafe(IsDevelopment ? DevelopmentUrl : assetDefault);

    /// <summary>The address of the relay, a second route to the same server; empty for none.</summary>
    public static string GetRelayUrl() =>
        s_chosen?.RelayAddress ?? RequireSafe(IsDevelopment ? DevelopmentRelayUrl : RelayUrl);

    /// <summary>Tokens are sent there, so it must be encrypted unless it lies on this machine.</summary>
    static string RequireSafe(string address)
    {
        if (address.Length == 0 || WebAddress.IsSafe(address)) return address;
        Log.Error($"[Backend] The address '{address}' is ignored: expected https, or http on this machine.");
        return "";
    }
}
