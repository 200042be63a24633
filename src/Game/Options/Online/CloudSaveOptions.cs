using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Loop;

namespace Core.Options;

/// <summary>The cloud save and the server connection.</summary>
sealed class CloudSaveOptions : DebugOptions
{
    [Option(Account, Sort = 2)]
    public string Cloud_Save
    {
        get
        {
            var save = PlayerSaveService.Instance;
            var cursor = BackendService.Instance.LastSaveCursor;
            return $"local={ShortTime(save.LocalSaveTimestamp)} ({save.LocalSaveKeyCount} keys) cursor={ShortTime(cursor)} "
                + $"pending={save.PendingUpdateCount} marker={(save.IsSwitchResetPending ? "ARMED" : "clear")} "
                + $"| last flush: {save.LastFlushSummary}";
        }
    }

    [Option(Account, Sort = 2)] public string Remote_Save { get; private set; } = "press Fetch Remote";

    [Option(Account, Sort = 2)] public void Flush_Now() => PlayerSaveService.Instance.DebugFlushNow();

    [Option(Account, Sort = 2)] public void Fetch_Remote() => FetchRemoteAsync().Forget();

    [Option(Account, Sort = 2)]
    public void Export_Save_Bag()
    {
        string path = Path.Combine(App.DataFolder, "save_bag_export.json");
        File.WriteAllText(path, PlayerSaveService.Instance.DebugExportJson());
        Report("Export_Save_Bag: " + path);
        TalvenPluginsCommon.ShareFile(path);
    }

    [Option(Account, Sort = 2)]
    public void Reconnect() => BackendService.Instance.Fire(BackendService.Instance.Link.ReconnectAsync());

    [Option(Account, Sort = 2)]
    public bool Force_Relay_Host
    {
        get => BackendService.Instance.ForceRelay;
        set => BackendService.Instance.ForceRelay = value;
    }

    [Option(Account, Sort = 2)]
    public string Backend_Route => BackendService.Instance.Route?.Describe() ?? "(backend off)";

    [Option(Account, Sort = 2)]
    public bool Save_Logs
    {
        get => PlayerSaveService.Instance.EnableLogs;
        set => PlayerSaveService.Instance.EnableLogs = value;
    }

    [Option(Account, Sort = 2)]
    public bool Key_Logs
    {
        get => PlayerSaveService.Instance.EnableKeyLogs;
        set => PlayerSaveService.Instance.EnableKeyLogs = value;
    }

    [Option("Save", "flush now")] public void Save_FlushNow() => Flush_Now();

    [Option("Save", "reset to remote")] public void Save_ResetToRemote() => PlayerSaveService.Instance.DebugResetToRemote();

    [Option("Save", "clear local caches")]
    public void Save_ClearLocalCaches() => PlayerSaveService.Instance.DebugClearLocalCaches();

    static bool IsOnline => BackendService.Instance.IsConnected;

    static string ShortTime(DateTime? utc) =>
        utc is { Ticks: > 0 } time ? $"{TimeZoneInfo.ConvertTime(time, Time.Provider.LocalTimeZone):MM-dd HH:mm:ss}" : "none";

    async Promise FetchRemoteAsync()
    {
        Remote_Save = IsOnline ? "fetching…" : "offline";
        if (!IsOnline) return;
        try
        {
            Remote_Save = await BackendService.Instance.GetPlayerSaveAsync(null) is { } answer
                ? $"status={answer.Status} remote={ShortTime(answer.Save?.Timestamp)} ({answer.Save?.Data?.Count} keys) "
                    + $"at {Time.LocalNow:HH:mm:ss}"
                : "no answer";
        }
        catch (Exception e) { Remote_Save = "failed: " + e.Message; }
    }
}
