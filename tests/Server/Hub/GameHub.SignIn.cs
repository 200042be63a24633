/*
 * Signing in with a provider takes up to two calls. SocialSignIn completes at once if the
 * provider's user is already linked to the current account; otherwise it stores an offer, which
 * AcceptOffer or DeclineOffer then consumes by its id. Accepting links the current account, or
 * calls SwitchTo, which opens a session for another account and keeps the details in the old
 * session's PendingSwitch. The old session is revoked by AckAccountSwitch, not by the switch
 * itself. The public methods run inside Answer, which holds the server's lock, so the helpers must
 * be called from there too.
 */
using ZarederIdeve.Contracts.Entities.Players.Auth;

namespace Server;

/// <summary>Providers, and the switches between accounts that they lead to.</summary>
sealed partial class GameHub
{
    /// <summary>
    /// Looked up on each use, so it follows ClaimPhone at once, and is null after DevResetIdentity
    /// has removed the device.
    /// </summary>
    string? HomePlayerId => State.Devices.GetValueOrDefault(Session.DeviceId)?.PlayerId;

    /// <summary>True if the device's own account isn't linked to any provider.</summary>
    bool IsHomeUnlinked => HomePlayerId != null && LinksOf(State.Accounts[HomePlayerId]).Count == 0;

    public Task<CallResult<SocialSignInResponseDto>> SocialSignIn(SocialSignInDto dto) => Answer(() =>
    {
        // Without a ProviderUserId, the IdToken itself becomes the user's id, so the same user is
        // found again only by the same token.
        if (dto.Credential is not { Provider: { } provider } credential
            || (credential.ProviderUserId ?? credential.IdToken) is not { } uid)
            throw new GameException(GameExceptions.ProviderCredentialInvalid);
        var owner = State.Accounts.Values.FirstOrDefault(account => LinksOf(account).GetValueOrDefault(provider)?.Uid == uid);
        // The order matters. Say the current account has uid "a" at this provider: "a" gives
        // SignedIn, a "b" linked elsewhere gives LoadOffer, and an unowned "b" gives
        // NewAccountOffer, since an account holds one link per provider. LinkOffer remains for an
        // account without a link there.
        var outcome = owner == Account ? SocialSignInOutcome.SignedIn
            : owner != null ? SocialSignInOutcome.LoadOffer
            : LinksOf(Account).ContainsKey(provider) ? SocialSignInOutcome.NewAccountOffer
            : SocialSignInOutcome.LinkOffer;
        string? offerId = null;
        if (outcome == SocialSignInOutcome.SignedIn) SignInWith(provider);
        else State.Offers[offerId = State.NewId("offer")] = new SignInOffer(outcome, provider, uid, owner?.Player.Id);
        return new SocialSignInResponseDto
        {
            Outcome = outcome,
            OfferId = offerId,
            Provider = provider,
            ProviderLabel = provider,
            Target = owner?.Summarize(),
            Current = Account.Summarize(),
            SignedInProviders = Session.Providers,
            ClaimRemovesProgress = outcome == SocialSignInOutcome.LoadOffer && IsHomeUnlinked,
        };
    });

    public Task<CallResult<AcceptOfferResponseDto>> AcceptOffer(IdentityOfferDto dto) => Answer(() =>
    {
        // Removing the offer makes it single-use. A null id becomes "", because a dictionary
        // throws on a null key.
        if (!State.Offers.Remove(dto.OfferId ?? "", out var offer)) throw new GameException(GameExceptions.IdentityOfferNotFound);
        // A NewAccountOffer has no TargetPlayerId, which leads to the last case.
        var target = offer.Kind == SocialSignInOutcome.LinkOffer ? Account
            : offer.TargetPlayerId is { } id ? State.Accounts[id]
            : State.CreateAccount();
        // A loaded account already has this link; TryAdd keeps it with its old LinkDate.
        LinksOf(target).TryAdd(offer.Provider, new SocialAuthProviderData(offer.Uid) { LinkDate = server.Now });
        if (target != Account)
        {
            var move = SwitchTo(target, offer.TargetPlayerId != null ? "load" : "new_account", [offer.Provider]);
            return new AcceptOfferResponseDto
            {
                Outcome = AcceptOfferOutcome.Switch,
                SignedInProviders = [offer.Provider],
                Switch = move,
            };
        }

        SignInWith(offer.Provider);
        return new() { Outcome = AcceptOfferOutcome.Linked, SignedInProviders = Session.Providers };
    });

    public Task<CallResult<DeclineOfferResponseDto>> DeclineOffer(IdentityOfferDto dto) =>
        Answer(() => new DeclineOfferResponseDto { Declined = State.Offers.Remove(dto.OfferId ?? "") });

    /// <summary>Without a provider, the guest of an account goes back to the device's own.</summary>
    public Task<CallResult<SignOutProviderResponseDto>> SignOutProvider(SignOutProviderDto dto) => Answer(() =>
    {
        // The session loses the provider, but the account's link stays, so signing in again finds
        // the same account.
        Session.Providers.Remove(dto.Provider ?? "");
        bool ends = Session.Providers.Count == 0 && HomePlayerId != null && HomePlayerId != Session.PlayerId;
        return new SignOutProviderResponseDto
        {
            EndsSession = ends,
            SignedInProviders = Session.Providers,
            Switch = ends ? SwitchTo(State.Accounts[HomePlayerId!], "sign_out", []) : null,
        };
    });

    public Task<CallResult<AckAccountSwitchResponseDto>> AckAccountSwitch(AckAccountSwitchDto dto) => Answer(() =>
    {
        // The search covers all sessions, so the acknowledgement may also come from the new one.
        // Clearing PendingSwitch makes a second acknowledgement fail, and the revoked session can
        // neither be refreshed nor open a hub connection.
        var left = State.Sessions.Find(each => each.PendingSwitch != null && each.PendingSwitch.SwitchId == dto.SwitchId)
            ?? throw new GameException(GameExceptions.AccountSwitchNotFound);
        (left.PendingSwitch, left.IsRevoked) = (null, true);
        return new AckAccountSwitchResponseDto { Acked = true };
    });

    /// <summary>
    /// Lets a game that missed the answer with the switch fetch it again through the old session;
    /// null if none is pending.
    /// </summary>
    public Task<CallResult<ResumeAccountSwitchResponseDto>> ResumeAccountSwitch(ResumeAccountSwitchDto dto) =>
        Answer(() => new ResumeAccountSwitchResponseDto { Switch = Session.PendingSwitch });

    public Task<CallResult<GetAuthSessionResponseDto>> GetAuthSession(GetAuthSessionDto dto) => Answer(() =>
        new GetAuthSessionResponseDto
        {
            Kind = State.KindOf(Session),
            SignedInProviders = Session.Providers,
            HomePlayerId = HomePlayerId,
            CanClaimPhone = HomePlayerId != Session.PlayerId,
            ClaimRemovesProgress = HomePlayerId != Session.PlayerId && IsHomeUnlinked,
        });

    public Task<CallResult<ClaimPhoneResponseDto>> ClaimPhone(ClaimPhoneDto dto) => Answer(() =>
    {
        if (HomePlayerId == null || HomePlayerId == Session.PlayerId) return new ClaimPhoneResponseDto { Reason = "already_home" };
        // The device's key opens this account from now on, and KindOf calls the session "home".
        // The former home account isn't deleted.
        State.Devices[Session.DeviceId].PlayerId = Session.PlayerId;
        return new() { Claimed = true };
    });

    public Task<CallResult<DevResetIdentityResponseDto>> DevResetIdentity(DevResetIdentityDto dto) => Answer(() =>
    {
        State.Devices.Remove(Session.DeviceId);
        Session.IsRevoked = true;
        // The account stays in the dictionary, so that sessions and devices that refer to it still
        // resolve; IdentityEndpoints.Open replaces it at the next login.
        if (dto.DeleteAccount) (Account.Player.IsDeleted, Account.Player.SocialAuth, Account.Save) = (true, new(), null);
        return new DevResetIdentityResponseDto { Reset = true };
    });

    /// <summary>
    /// AcceptOffer adds links through this result, so it must be the account's own dictionary, not
    /// a copy.
    /// </summary>
    static Dictionary<string, SocialAuthProviderData?> LinksOf(Account account) => account.Player.SocialAuth!.Providers!;

    void SignInWith(string provider)
    {
        if (!Session.Providers.Contains(provider)) Session.Providers.Add(provider);
    }

    /// <summary>
    /// The new session keeps the device, so HomePlayerId is the same in both. A second switch from
    /// the same session overwrites the first, whose id can then no longer be acknowledged.
    /// </summary>
    AccountSwitchDto SwitchTo(Account target, string reason, List<string> providers)
    {
        var next = State.OpenSession(target.Player.Id!, Session.DeviceId, server.Now);
        next.Providers.AddRange(providers);
        // Set before Summarize, so that the summary shows this login.
        target.Player.LastLoginAt = server.Now;
        return Session.PendingSwitch = new AccountSwitchDto
        {
            SwitchId = State.NewId("switch"),
            Target = target.Summarize(),
            TargetSave = target.Save,
            PlayerId = next.PlayerId,
            SessionId = next.Id,
            AccessToken = next.AccessToken,
            ExpiresIn = Session.AccessSeconds,
            RefreshToken = next.RefreshToken,
            Kind = State.KindOf(next),
            Reason = reason,
            SignedInProviders = providers,
        };
    }
}
