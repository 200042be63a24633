using System.Globalization;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Support;
using Engine.Device;

namespace DorvoBrumo.Backend.Version;

/// <summary>
/// Decides, once and for the rest of the run, that this build must be updated. From then on it writes nothing to the account.
/// </summary>
public sealed class ForcedUpdateService : Service<ForcedUpdateService>
{
    public const string MinVersionAndroidKey = "min_version_android";
    public const string MinVersionIosKey = "min_version_ios";

    /// <summary>The build that was last too old for the account's save.</summary>
    public const string NewerSaveBuildKey = "forced_update_newer_save_build";

    const string RememberedVerdictBuildKey = "forced_update_verdict_build";
    const string RememberedVerdictKey = "forced_update_verdict";
    const string LogPrefix = "[ForcedUpdate] ";

    [Authored] PublicAddresses m_addresses = null!;

    Action? m_onUpdateRequired;

    /// <summary>Raised once, or at once for late subscribers.</summary>
    public event Action UpdateRequired
    {
        add
        {
            if (IsUpdateRequired) value();
            else m_onUpdateRequired += value;
        }
        remove => m_onUpdateRequired -= value;
    }

    public override int ExecutionOrder => -40;

    public bool IsUpdateRequired => Reason != ForcedUpdateReason.None;

    public ForcedUpdateReason Reason { get; private set; }

    /// <summary>0 if this build was refused without a number.</summary>
    public int RequiredBuild { get; private set; }

    /// <summary>0 for a build without a number.</summary>
    public int CurrentBuild { get; private set; }

    /// <summary>False while the game has no page in a store.</summary>
    public bool HasStore => m_addresses.StorePage.Length > 0;

    public bool LoginVerdictKnown { get; private set; }

    public bool ChecksEnabled => CurrentBuild > 0 && !ApplicationUtility.IsEditor;

    static bool IsFilmRunning => AppLovinMaxService.HasInstance && AppLovinMaxService.Instance.IsRewardOpen;

    /// <summary>False while quitting, so that nothing triggers the update during shutdown.</summary>
    bool IsWatching => ChecksEnabled && !IsUpdateRequired && !AppIsQuitting;

    public override void OnCreate()
    {
        base.OnCreate();
        CurrentBuild = int.TryParse(CommonAnalyticsValues.BuildNumber, CultureInfo.InvariantCulture, out int build) ? build : 0;
        CurrentBuild = Math.Max(CurrentBuild, 0);
        Log.Message($"{LogPrefix}Current build {CurrentBuild}, checks {(ChecksEnabled ? "on" : "off")}.");
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        Hook();
        Recheck("startup");
        ApplyRememberedVerdict();
        // Whatever this build plays on is lost when the newer save is restored.
        if (IsWatching && PlayerSaveService.Instance.BaseSaveUpdateRequired && Preferences.GetInt(NewerSaveBuildKey) == CurrentBuild)
            Close(ForcedUpdateReason.NewerSave, 0, "startup");
    }

    public void OpenStore()
    {
        Log.Message($"{LogPrefix}Opening the store: {m_addresses.StorePage}");
        if (HasStore) Platform.Browser.Open(m_addresses.StorePage);
    }

    /// <summary>Works even where the checks are off.</summary>
    public void DebugForce(ForcedUpdateReason reason) =>
        Close(reason == ForcedUpdateReason.None ? ForcedUpdateReason.Debug : reason, CurrentBuild + 1, "debug");

    void Hook()
    {
        var backend = BackendService.Instance;
        backend.Connected += () => Recheck("connected");
        backend.SaveRefusedForClientUpdate += OnSaveRefusedForClientUpdate;
        backend.RemoteConfig.Applied += () => Recheck("remote_config_applied");
        backend.RemoteConfig.Ready += () => Recheck("remote_config_ready");
        backend.Auth?.SessionAnswered += OnSessionAnswered;

        PlayerSaveService.Instance.RemoteSaveAdopted += OnRemoteSaveAdopted;
        PlayerSaveService.Instance.ResetCompleted += () => Recheck("save_reset_completed");
    }

    void Recheck(string cause)
    {
        if (!IsWatching) return;
        string key = ApplicationUtility.IsIOS ? MinVersionIosKey : MinVersionAndroidKey;
        int required = BackendService.Instance.RemoteConfig.GetInt(key, 0);
        if (CurrentBuild < required) Close(ForcedUpdateReason.RemoteConfig, required, cause);
    }

    void OnRemoteSaveAdopted()
    {
        const string Cause = "remote_save_adopted";
        if (!IsWatching || !PlayerSaveService.Instance.BaseSaveUpdateRequired)
        {
            Recheck(Cause);
            return;
        }

        Preferences.SetInt(NewerSaveBuildKey, CurrentBuild);
        Preferences.Save();
        Close(ForcedUpdateReason.NewerSave, 0, Cause);
    }

    void OnSaveRefusedForClientUpdate()
    {
        if (IsWatching) Close(ForcedUpdateReason.Server, 0, "update_player_save_refused");
    }

    void OnSessionAnswered(bool updateRequired)
    {
        LoginVerdictKnown = true;
        if (!ChecksEnabled) return;
        Preferences.SetInt(RememberedVerdictBuildKey, CurrentBuild);
        Preferences.SetInt(RememberedVerdictKey, updateRequired ? 1 : 0);
        Preferences.Save();
        if (updateRequired) Close(ForcedUpdateReason.Server, 0, "login");
        else Log.Message(LogPrefix + "The server's login verdict for this build: no update required.");
    }

    /// <summary>A build that was refused before is stopped even without a network.</summary>
    void ApplyRememberedVerdict()
    {
        int build = Preferences.GetInt(RememberedVerdictBuildKey);
        if (LoginVerdictKnown || !IsWatching || build == 0) return;
        const string Remembered = LogPrefix + "The remembered login verdict";
        if (build != CurrentBuild)
            Log.Message($"{Remembered} is for build {build}, not {CurrentBuild} — ignored until this build logs in.");
        else if (Preferences.GetInt(RememberedVerdictKey) == 1) Close(ForcedUpdateReason.Server, 0, "remembered_verdict");
        else Log.Message($"{Remembered} for this build is no update required; the fresh answer may still wall.");
    }

    void Close(ForcedUpdateReason reason, int requiredBuild, string cause)
    {
        if (IsUpdateRequired) return;
        (Reason, RequiredBuild) = (reason, requiredBuild);
        string verdict = requiredBuild < 1 ? "refused by the server" : $"< {requiredBuild}";
        Log.Warning($"{LogPrefix}Update required ({reason}, {cause}): build {CurrentBuild} {verdict}. Halting.");
        // These end the level, which still goes into the save.
        Log.Guard("An UpdateRequired handler threw.", () => Interlocked.Exchange(ref m_onUpdateRequired, null)?.Invoke());

        string details = requiredBuild < 1 ? $"{reason} ({cause}): build {CurrentBuild}" : $"{reason}: build {CurrentBuild} {verdict}";
        // A newer save has replaced the one that a film could still pay into.
        if (IsFilmRunning && reason != ForcedUpdateReason.NewerSave) LockAfterFilmAsync(details).Forget();
        else PlayerSaveService.Instance.LockForForcedUpdate(details);
    }

    static async Promise LockAfterFilmAsync(string details)
    {
        await Promise.WaitUntil(static () => !IsFilmRunning);
        PlayerSaveService.Instance.LockForForcedUpdate(details);
    }
}

/// <summary>What triggered the forced update.</summary>
public enum ForcedUpdateReason
{
    None = 0,

    /// <summary>The server's settings name a higher minimum build.</summary>
    RemoteConfig = 1,

    /// <summary>The account's save was written by a newer build.</summary>
    NewerSave = 2,

    /// <summary>The server has refused this build at the login or at an upload.</summary>
    Server = 3,

    Debug = 4,
}
