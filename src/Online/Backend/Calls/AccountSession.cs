using Engine.Device;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Backend;

/// <summary>
/// How this device is signed in to the account: by which providers, and whether a switch to another one is still to be finished.
/// The providers are remembered for a start without a network.
/// </summary>
/// <param name="changed">Called when providers or kind may be others.</param>
sealed class AccountSession(BackendService backend, Action changed)
{
    /// <summary>Holds "player|kind|provider,provider".</summary>
    const string SignedInProvidersPrefsKey = "qeb_identity_signed_in";

    /// <summary>Such as "google".</summary>
    public IReadOnlyList<string> SignedInProviders { get; private set; } = [];

    /// <summary>Null while it is unknown.</summary>
    public string? Kind { get; private set; }

    /// <summary>The server offers to make this device the account's main one.</summary>
    public bool CanClaimPhone { get; private set; }

    public bool ClaimRemovesProgress { get; private set; }

    /// <param name="sessionKind">Null leaves it as it is.</param>
    public void Set(IReadOnlyList<string>? providers, string? sessionKind)
    {
        providers ??= [];
        sessionKind ??= Kind;
        if (backend.PlayerId.Length > 0)
        {
            Preferences.SetText(SignedInProvidersPrefsKey, $"{backend.PlayerId}|{sessionKind}|{string.Join(',', providers)}");
            Preferences.Save();
        }

        Take(providers, sessionKind);
    }

    public void Restore(string playerId)
    {
        string[] parts = Preferences.GetText(SignedInProvidersPrefsKey).Split('|');
        bool isTheirs = parts.Length == 3 && playerId.Length > 0 && parts[0] == playerId;
        string? kind = isTheirs && parts[1].Length > 0 ? parts[1] : null;
        string[] providers = isTheirs ? parts[2].Split(',', StringSplitOptions.RemoveEmptyEntries) : [];
        backend.LogInfo($"Signed-in providers for player '{playerId}' restored from the last answer: "
            + $"[{string.Join(',', providers)}] ({kind ?? "kind unknown"}).");
        Take(providers, kind);
    }

    public void Forget()
    {
        Preferences.Delete(SignedInProvidersPrefsKey);
        Preferences.Save();
        Take([], null);
    }

    public void NoteClaimedPhone()
    {
        CanClaimPhone = ClaimRemovesProgress = false;
        backend.Auth?.NoteSessionKind(BackendService.HomeSessionKind);
        Set(SignedInProviders, BackendService.HomeSessionKind);
    }

    public async Task<bool> RefreshAsync()
    {
        var result = await backend.IdentityCallAsync("GetAuthSession", hub => hub.GetAuthSession(new()));
        if (result is not { Success: true, Value1: { } session }) return false;
        (CanClaimPhone, ClaimRemovesProgress) = (session.CanClaimPhone, session.ClaimRemovesProgress);
        Set(session.SignedInProviders, session.Kind);
        return true;
    }

    /// <summary>If the call fails, the acknowledgement stays pending for the next connect.</summary>
    public async Task AcknowledgeSwitchAsync()
    {
        if (backend.Auth is not { } auth || !auth.TryGetPendingSwitchAck(out string? switchId, out string? playerId)) return;
        if (playerId == auth.PlayerId)
        {
            var result =
                await backend.IdentityCallAsync("AckAccountSwitch", hub => hub.AckAccountSwitch(new() { SwitchId = switchId }));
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
    public async Task<AccountSwitchDto?> ResumeLostSwitchAsync()
    {
        if (backend.Auth is not { IsSwitchAnswerPending: true } auth) return null;
        if (await backend.ResumeAccountSwitchAsync() is not { Success: true } result) return null;
        if (result.Value1?.Switch is { } lost) return lost;
        backend.LogInfo("[Switch] No switch in flight for this session — the lost call did not switch.");
        auth.ClearSwitchAnswerPending();
        return null;
    }

    public void Take(IReadOnlyList<string> providers, string? kind)
    {
        (SignedInProviders, Kind) = (providers, kind);
        changed();
    }
}
