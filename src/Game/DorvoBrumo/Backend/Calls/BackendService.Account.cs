using Engine.Device;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Entities.Players.Auth;

namespace DorvoBrumo.Backend;

/// <summary>
/// What is known of the account: its providers and its entitlements. Both are remembered for a start without a network.
/// </summary>
public sealed partial class BackendService
{
    /// <summary>A session with the device's own account.</summary>
    public const string HomeSessionKind = "home";

    const string AccountEntitlementsKey = "account_entitlements";

    /// <summary>Holds "player|kind|provider,provider".</summary>
    const string SignedInProvidersPrefsKey = "qeb_identity_signed_in";

    /// <summary>Raised with null while a new connection is being made.</summary>
    public event Action<Player?>? PlayerChanged;

    public event Action? AuthSessionChanged;

    /// <summary>Such as "google".</summary>
    public IReadOnlyList<string> SignedInProviders { get; private set; } = [];

    /// <summary>Null while it is unknown.</summary>
    public string? AuthSessionKind { get; private set; }

    /// <summary>The server offers to make this device the account's main one.</summary>
    public bool CanClaimPhone { get; private set; }

    public bool ClaimRemovesProgress { get; private set; }

    public bool HasEntitlement(string? name)
    {
        if (string.IsNullOrEmpty(name)) return false;
        if (Player?.Entitlements is { } held) return held.Contains(name);
        var remembered = Config.Get(AccountEntitlementsKey, "", ConfigFlags.Default).AsSpan();
        foreach (var part in remembered.Split(','))
        {
            if (remembered[part].SequenceEqual(name)) return true;
        }

        return false;
    }

    public void PublishPlayerChanged()
    {
        if (Player?.Entitlements is { } held) Config.Set(AccountEntitlementsKey, string.Join(',', held));
        PlayerChanged?.Invoke(Player);
    }

    /// <summary>Fetches the player's record again. False if none has come for this account.</summary>
    public async Task<bool> RefreshPlayerAsync()
    {
        if (SwitchInProgress) return false;
        string playerId = PlayerId;
        var answer = await CallAsync("GetPlayer (refresh)", hub => hub.GetPlayer(new GetPlayerDto()));
        if (answer?.Player == null || SwitchInProgress || PlayerId != playerId) return false;
        Player = answer.Player;
        PublishPlayerChanged();
        return true;
    }

    /// <param name="sessionKind">Null leaves it as it is.</param>
    public void SetSignedInProviders(IReadOnlyList<string>? providers, string? sessionKind)
    {
        providers ??= [];
        sessionKind ??= AuthSessionKind;
        if (PlayerId.Length > 0)
        {
            Preferences.SetText(SignedInProvidersPrefsKey, $"{PlayerId}|{sessionKind}|{string.Join(',', providers)}");
            Preferences.Save();
        }

        TakeAuthSession(providers, sessionKind);
    }

    public void RestoreSignedInProviders(string playerId)
    {
        string[] parts = Preferences.GetText(SignedInProvidersPrefsKey).Split('|');
        bool isTheirs = parts.Length == 3 && playerId.Length > 0 && parts[0] == playerId;
        string? kind = isTheirs && parts[1].Length > 0 ? parts[1] : null;
        string[] providers = isTheirs ? parts[2].Split(',', StringSplitOptions.RemoveEmptyEntries) : [];
        LogInfo($"Signed-in providers for player '{playerId}' restored from the last answer: "
            + $"[{string.Join(',', providers)}] ({kind ?? "kind unknown"}).");
        TakeAuthSession(providers, kind);
    }

    public void ForgetSignedInProviders()
    {
        Preferences.Delete(SignedInProvidersPrefsKey);
        Preferences.Save();
        TakeAuthSession([], null);
    }

    public void NoteClaimedPhone()
    {
        CanClaimPhone = ClaimRemovesProgress = false;
        Auth?.NoteSessionKind(HomeSessionKind);
        SetSignedInProviders(SignedInProviders, HomeSessionKind);
    }

    public void NoteProviderLinked(string? provider)
    {
        if (Player == null || string.IsNullOrEmpty(provider)) return;
        var links = (Player.SocialAuth ??= new PlayerSocialAuth()).Providers ??= [];
        links.TryAdd(provider, new SocialAuthProviderData { LinkDate = BackendClock.UtcNow });
        PublishPlayerChanged();
    }

    void TakeAuthSession(IReadOnlyList<string> providers, string? kind)
    {
        (SignedInProviders, AuthSessionKind) = (providers, kind);
        AuthSessionChanged?.Invoke();
    }
}
