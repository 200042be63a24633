using Engine.Device;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Backend;

/// <summary>
/// How this device is signed in to the account: by which providers, and whether a switch to another one is still to be finished.
/// The providers are remembered for a start without a network.
/// </summary>
public sealed class AccountSession(BackendService backend)
{
    /// <summary>A session with the device's own account.</summary>
    public const string HomeSessionKind = "home";

    /// <summary>Holds "player|kind|provider,provider".</summary>
    const string SignedInProvidersPrefsKey = "qeb_identity_signed_in";

    /// <summary>Providers or kind may be others.</summary>
    public event Action? AuthSessionChanged;

    /// <summary>
    /// The account that was played here let this device in by a provider, and no longer does. The device has got its own game back.
    /// </summary>
    public event Action? SignedOutByServer;

    /// <summary>Such as "google".</summary>
    public IReadOnlyList<string> SignedInProviders { get; private set; } = [];

    /// <summary>Null while it is unknown.</summary>
    public string? AuthSessionKind { get; private set; }

    /// <summary>The server offers to make this device the account's main one.</summary>
    public bool CanClaimPhone { get; private set; }

    public bool ClaimRemovesProgress { get; private set; }

    /// <param name="sessionKind">Null leaves it as it is.</param>
    public void SetSignedInProviders(IReadOnlyList<string>? providers, string? sessionKind)
    {
        providers ??= [];
        sessionKind ??= AuthSessionKind;
        if (backend.PlayerId.Length > 0)
        {
            Preferences.SetText(SignedInProvidersPrefsKey, $"{backend.PlayerId}|{sessionKind}|{string.Join(',', providers)}");
            Preferences.Save();
        }

        Take(providers, sessionKind);
    }

    internal void Restore(string playerId)
    {
        var (player, kind, providers) = ReadSignedInProviders();
        if (playerId.Length == 0 || player != playerId) (kind, providers) = (null, []);
        backend.LogInfo($"Signed-in providers for player '{playerId}' restored from the last answer: "
            + $"[{string.Join(',', providers)}] ({kind ?? "kind unknown"}).");
        Take(providers, kind);
    }

    public void ForgetSignedInProviders()
    {
        Preferences.Delete(SignedInProvidersPrefsKey);
        Preferences.Save();
        Take([], null);
    }

    public void NoteClaimedPhone()
    {
        CanClaimPhone = ClaimRemovesProgress = false;
        backend.Auth?.NoteSessionKind(HomeSessionKind);
        SetSignedInProviders(SignedInProviders, HomeSessionKind);
    }

    public Task<CallResult<SocialSignInResponseDto>?> SocialSignInAsync(SocialCredentialDto credential) =>
        IdentityCallAsync("SocialSignIn", hub => hub.SocialSignIn(new() { Credential = credential }));

    public Task<CallResult<AcceptOfferResponseDto>?> AcceptOfferAsync(string? offerId) =>
        IdentityCallAsync("AcceptOffer", hub => hub.AcceptOffer(new() { OfferId = offerId }));

    public Task<CallResult<DeclineOfferResponseDto>?> DeclineOfferAsync(string? offerId) =>
        IdentityCallAsync("DeclineOffer", hub => hub.DeclineOffer(new() { OfferId = offerId }));

    public Task<CallResult<SignOutProviderResponseDto>?> SignOutProviderAsync(string provider) =>
        IdentityCallAsync("SignOutProvider", hub => hub.SignOutProvider(new() { Provider = provider }));

    public Task<CallResult<ResumeAccountSwitchResponseDto>?> ResumeAccountSwitchAsync() =>
        IdentityCallAsync("ResumeAccountSwitch", hub => hub.ResumeAccountSwitch(new()));

    public Task<CallResult<DevResetIdentityResponseDto>?> DevResetIdentityAsync(bool deleteAccount) =>
        IdentityCallAsync("DevResetIdentity", hub => hub.DevResetIdentity(new() { DeleteAccount = deleteAccount }));

    public Task<CallResult<ClaimPhoneResponseDto>?> ClaimPhoneAsync() =>
        IdentityCallAsync("ClaimPhone", hub => hub.ClaimPhone(new()));

    public async Task<bool> RefreshAuthSessionAsync()
    {
        var result = await IdentityCallAsync("GetAuthSession", hub => hub.GetAuthSession(new()));
        if (result is not { Success: true, Value1: { } session }) return false;
        (CanClaimPhone, ClaimRemovesProgress) = (session.CanClaimPhone, session.ClaimRemovesProgress);
        var (player, _, providers) = ReadSignedInProviders();
        bool isSignedOut = player != backend.PlayerId && providers.Length > 0 && session.SignedInProviders is not { Count: > 0 }
            && player != backend.Auth?.DeletedPlayerId;
        SetSignedInProviders(session.SignedInProviders, session.Kind);
        if (isSignedOut) Listeners.Notify(SignedOutByServer);
        return true;
    }

    /// <summary>If the call fails, the acknowledgement stays pending for the next connect.</summary>
    internal async Task AcknowledgeSwitchAsync()
    {
        if (backend.Auth is not { } auth || !auth.TryGetPendingSwitchAck(out string? switchId, out string? playerId)) return;
        if (playerId == auth.PlayerId)
        {
            var result = await IdentityCallAsync("AckAccountSwitch", hub => hub.AckAccountSwitch(new() { SwitchId = switchId }));
            if (result is not ({ Success: true } or { ErrorCode: GameExceptions.AccountSwitchNotFound })) return;
            backend.LogInfo($"[Switch] Switch {switchId} {(result.Success ? "acknowledged" : "no longer known to the server")}.");
        }
        else
        {
            backend.LogInfo($"[Switch] Dropping the acknowledgement of {switchId}: this connection plays another player.");
        }

        auth.ClearPendingSwitchAck();
    }

    /// <summary>The switch whose answer never arrived, if the server has made it.</summary>
    internal async Task<AccountSwitchDto?> ResumeLostSwitchAsync()
    {
        if (backend.Auth is not { IsSwitchAnswerPending: true } auth) return null;
        if (await ResumeAccountSwitchAsync() is not { Success: true } result) return null;
        if (result.Value1?.Switch is { } lost) return lost;
        backend.LogInfo("[Switch] No switch in flight for this session — the lost call did not switch.");
        auth.ClearSwitchAnswerPending();
        return null;
    }

    internal void Take(IReadOnlyList<string> providers, string? kind)
    {
        (SignedInProviders, AuthSessionKind) = (providers, kind);
        Listeners.Notify(AuthSessionChanged);
    }

    /// <summary>As of the last answer, which may be about an account that was played before.</summary>
    static (string Player, string? Kind, string[] Providers) ReadSignedInProviders() =>
        Preferences.GetText(SignedInProvidersPrefsKey).Split('|') is [var player, var kind, var providers]
            ? (player, kind.Length > 0 ? kind : null, providers.Split(',', StringSplitOptions.RemoveEmptyEntries))
            : ("", null, []);

    /// <summary>For calls whose callers act on the error code.</summary>
    Task<CallResult<T>?> IdentityCallAsync<T>(string label, Func<IGameHubServer, Task<CallResult<T>>> call)
    {
        if (!backend.IsConnected) Log.Warning($"[BackendService] {label} not sent: the hub is not connected.");
        return backend.SendAsync(label, call);
    }
}
