using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Auth;
using DorvoBrumo.Social;

namespace Core.Options;

/// <summary>Who the player is, and whom they are signed in with.</summary>
sealed class IdentityOptions : DebugOptions
{
    const string DeviceIds = "Device IDs";

    static readonly SocialCredentialType[] s_providers =
        [SocialCredentialType.Apple, SocialCredentialType.Google, SocialCredentialType.Facebook];

    SocialCredentialType? m_busyProvider;

    [Option(Account, Sort = 1)] public bool Save_Progress_Enabled => SaveProgressFeature.Enabled;

    [Option(Account, Sort = 1)] public bool Save_Progress_Apple_Enabled => SaveProgressFeature.AppleEnabled;

    [Option(Account, Sort = 1)] public bool Save_Progress_Google_Enabled => SaveProgressFeature.GoogleEnabled;

    [Option(Account, Sort = 1)] public bool Save_Progress_Facebook_Enabled => SaveProgressFeature.FacebookEnabled;

    [Option(Account, Sort = 1)]
    public string Player_Id => BackendService.StoredPlayerId is { Length: > 0 } id ? id : "(none yet)";

    [Option(Account, Sort = 1)] public void Copy_Player_Id() => CopyToClipboard("player id", BackendService.StoredPlayerId);

    [Option(Account, Sort = 1)]
    public string Device_Id => BackendDeviceId is { Length: > 0 } id ? id : "(none)";

    [Option(Account, Sort = 1)] public void Copy_Device_Id() => CopyToClipboard("device id", BackendDeviceId);

    [Option(Account, Sort = 1)]
    public string Providers => BackendService.Instance.Auth?.Mode switch
    {
        BackendAuthMode.Backend => DescribeLinks(SocialLoginService.Instance),
        BackendAuthMode.None => "(login not decided yet)",
        // The game only uses anonymous Firebase sign-in.
        _ => BackendAuth.Firebase?.CurrentUser != null ? "anonymous" : "(no Firebase user)",
    };

    [Option(Account, Sort = 3)]
    public string Identity
    {
        get
        {
            var backend = BackendService.Instance;
            if (backend.Auth is not { } auth) return "backend disabled";
            return $"mode={auth.Mode} player={backend.PlayerId} kind={backend.Session.AuthSessionKind ?? auth.SessionKind ?? "?"} "
                + $"signed_in={string.Join(',', backend.Session.SignedInProviders.DefaultIfEmpty("none"))} "
                + $"startup={auth.StartupOutcome ?? "?"}{(backend.Session.CanClaimPhone ? " can_claim_main_phone" : "")}";
        }
    }

    [Option(Account, Sort = 3)] public string Apple_Status => StatusOf(SocialCredentialType.Apple);

    [Option(Account, Sort = 3)] public string Google_Status => StatusOf(SocialCredentialType.Google);

    [Option(Account, Sort = 3)] public string Facebook_Status => StatusOf(SocialCredentialType.Facebook);

    [Option(Account, Sort = 3)] public void Apple() => ToggleProviderAsync(SocialCredentialType.Apple).Forget();

    [Option(Account, Sort = 3)] public void Google() => ToggleProviderAsync(SocialCredentialType.Google).Forget();

    [Option(Account, Sort = 3)] public void Facebook() => ToggleProviderAsync(SocialCredentialType.Facebook).Forget();

    [Option(DeviceIds)]
    public void Copy_FCM_Token()
    {
        if (Token().Length == 0) SDKManager.Instance.Firebase.Messaging.RequestPermission();
        CopyToClipboard("FCM token", Token(), isSecret: true);

        static string Token() => Config.Get("fcm_token", "");
    }

    [Option(DeviceIds)] public void Copy_User_Id() => CopyToClipboard("user id", BackendService.StoredPlayerId);

    [Option(DeviceIds)] public string Talven_Id => AnalyticsManager.CurrentTalvenIdOrNull() is { Length: > 0 } id ? id : "—";

    [Option(DeviceIds)] public void Copy_Talven_Id() => CopyToClipboard("talven id", AnalyticsManager.CurrentTalvenIdOrNull());

    [Option(DeviceIds)] public void Copy_Vendor_Id() => CopyToClipboard("vendor id", CommonAnalyticsValues.VendorId);

    static string? BackendDeviceId => BackendService.Instance.DeviceId;

    static string DescribeLinks(SocialLoginService login) => string.Join(", ", s_providers.Where(login.IsLinkedTo)
        .Select(type => $"{type.ToString().ToLowerInvariant()} ({(login.IsSignedInWith(type) ? "signed in" : "signed out")})")
        .DefaultIfEmpty("none linked"));

    string StatusOf(SocialCredentialType type)
    {
        var login = SocialLoginService.Instance;
        if (!login.AvailableProviders.Contains(type)) return "not available on this platform";
        if (m_busyProvider == type) return "working…";
        if (!BackendService.Instance.IsConnected) return "offline";
        if (login.IsSignedInWith(type)) return "signed in → press to sign out";
        return login.IsLinkedTo(type) ? "linked, signed out → press to sign in" : "not linked → press to sign in";
    }

    async Promise ToggleProviderAsync(SocialCredentialType type)
    {
        if (m_busyProvider != null) return;
        var login = SocialLoginService.Instance;
        if (!login.AvailableProviders.Contains(type)) return;
        m_busyProvider = type;
        try { await (login.IsSignedInWith(type) ? login.LogoutAsync(type) : login.LoginAsync(type)); }
        finally { m_busyProvider = null; }
    }
}
