using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Backend;

/// <summary>
/// The calls of signing in and switching accounts. They hand back the whole envelope, since their callers act on its error code;
/// null if nothing was received.
/// </summary>
public sealed partial class BackendService
{
    /// <summary>A switch was cut short, and the sign-in has to finish it.</summary>
    public event Action<AccountSwitchDto>? SwitchResumeRequested;

    /// <summary>Set by the sign-in flow. Meanwhile nothing is synced, and only that flow may replace the hub.</summary>
    public bool SwitchInProgress { get; set; }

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
        SetSignedInProviders(session.SignedInProviders, session.Kind);
        return true;
    }

    /// <summary>If the call fails, the acknowledgement stays pending for the next connect.</summary>
    public async Task AcknowledgeSwitchAsync()
    {
        if (Auth == null || !Auth.TryGetPendingSwitchAck(out string? switchId, out string? playerId)) return;
        if (playerId == Auth.PlayerId)
        {
            var result = await IdentityCallAsync("AckAccountSwitch", hub => hub.AckAccountSwitch(new() { SwitchId = switchId }));
            if (result is not ({ Success: true } or { ErrorCode: GameExceptions.AccountSwitchNotFound })) return;
            LogInfo($"[Switch] Switch {switchId} {(result.Success ? "acknowledged" : "no longer known to the server")}.");
        }
        else
        {
            LogInfo($"[Switch] Dropping the acknowledgement of {switchId}: this connection plays another player.");
        }

        Auth.ClearPendingSwitchAck();
    }

    /// <summary>The switch whose answer never arrived, if the server has made it.</summary>
    public async Task<AccountSwitchDto?> ResumeLostSwitchAsync()
    {
        if (Auth is not { IsSwitchAnswerPending: true } || await ResumeAccountSwitchAsync() is not { Success: true } result)
            return null;
        if (result.Value1?.Switch is { } lost) return lost;
        LogInfo("[Switch] No switch in flight for this session — the lost call did not switch.");
        Auth.ClearSwitchAnswerPending();
        return null;
    }

    Task<CallResult<T>?> IdentityCallAsync<T>(string label, Func<IGameHubServer, Task<CallResult<T>>> call)
    {
        if (!IsConnected) Log.Warning($"[BackendService] {label} not sent: the hub is not connected.");
        return SendAsync(label, call);
    }
}
