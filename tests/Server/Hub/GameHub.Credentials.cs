namespace Server;

/// <summary>The legacy calls for accounts owned by Firebase. A server with its own login rejects most of them.</summary>
sealed partial class GameHub
{
    static GameException LegacyFlow => new(GameExceptions.LegacyAuthFlowDisabled);

    public Task<CallResult<GeneratePlayerCredentialsResponseDto>> GeneratePlayerCredentials(GeneratePlayerCredentialsDto dto) =>
        Answer<GeneratePlayerCredentialsResponseDto>(() => throw new GameException(GameExceptions.CredentialMintNotAllowed));

    public Task<CallResult<GeneratePlayerCredentialOrLinkResponseDto>> GeneratePlayerCredentialOrLink(
        GeneratePlayerCredentialOrLinkDto dto) => Answer<GeneratePlayerCredentialOrLinkResponseDto>(() => throw LegacyFlow);

    public Task<CallResult<GetAuthRecoveryTokenResponseDto>> GetAuthRecoveryToken(GetAuthRecoveryTokenDto dto) =>
        Answer<GetAuthRecoveryTokenResponseDto>(() => throw LegacyFlow);

    public Task<CallResult<UnlinkProviderResponseDto>> UnlinkProvider(UnlinkProviderDto dto) => Answer(() =>
        LinksOf(Account).Remove(dto.ProviderId ?? "")
            ? new UnlinkProviderResponseDto(Account.Player, null)
            : throw new GameException(GameExceptions.FirebaseProviderNotLinked, dto.ProviderId, Session.PlayerId));

    public Task<CallResult<GetFacebookPublicProfilePictureUrlResponseDto>> GetFacebookPublicProfilePictureUrl(
        GetFacebookPublicProfilePictureUrlDto dto) => Answer(() => new GetFacebookPublicProfilePictureUrlResponseDto(
            dto.GraphUrl ?? dto.FacebookUserId ?? throw new GameException(GameExceptions.InvalidFacebookProfileRequest)));
}
