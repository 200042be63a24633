/*
 * Declares the requests that the game sends to the server, one method for each, with a single DTO
 * as the argument and an asynchronous reply. Except for Echo, each reply is a CallResult closed
 * over a response type that no other call here shares. Those closed types appear again as
 * properties of WireAotHints or MonetizationWireAotHints, so a new call with a new response type
 * also needs an entry in one of these two. As names and types go over the wire, the game and the
 * server have to change together.
 */
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>The calls that the game can make to its server. A method's name is its name on the wire.</summary>
public interface IGameHubServer
{
    /// <summary>
    /// The one reply without a CallResult around it: code that handles replies uniformly as
    /// envelopes can't take this one, and neither hints class has an entry for it.
    /// </summary>
    Task<EchoResponse> Echo(EchoRequest dto);
    Task<CallResult<ServerToClientTestResponseDto>> ServerToClientTest(ServerToClientTestDto dto);
    Task<CallResult<GetUtcNowResponseDto>> GetUtcNow(GetUtcNowDto dto);
    /// <summary>
    /// Has a response type separate from that of TriggerException, so the two calls need two
    /// envelopes in WireAotHints, under keys 21 and 20.
    /// </summary>
    Task<CallResult<TriggerGameExceptionResponseDto>> TriggerGameException(TriggerGameExceptionDto dto);
    Task<CallResult<TriggerExceptionResponseDto>> TriggerException(TriggerExceptionDto dto);
    Task<CallResult<GetServerStatusSummaryResponseDto>> GetServerStatusSummary(GetServerStatusSummaryDto dto);
    Task<CallResult<PingResponseDto>> Ping(PingDto dto);
    Task<CallResult<GetPlayerResponseDto>> GetPlayer(GetPlayerDto dto);
    /// <summary>
    /// Its envelope is listed in MonetizationWireAotHints, unlike those of the calls just before
    /// and after it, which are in WireAotHints.
    /// </summary>
    Task<CallResult<ReportAdEcpmResponseDto>> ReportAdEcpm(ReportAdEcpmDto dto);
    Task<CallResult<RegisterPlayerDeviceResponseDto>> RegisterPlayerDevice(RegisterPlayerDeviceDto dto);
    Task<CallResult<UnregisterPlayerDeviceResponseDto>> UnregisterPlayerDevice(UnregisterPlayerDeviceDto dto);
    /// <summary>
    /// Differs from the next call by a plural: "Credentials" here, "Credential" there. Both
    /// spellings are wire names, so evening them out would break the calls.
    /// </summary>
    Task<CallResult<GeneratePlayerCredentialsResponseDto>> GeneratePlayerCredentials(GeneratePlayerCredentialsDto dto);
    Task<CallResult<GeneratePlayerCredentialOrLinkResponseDto>> GeneratePlayerCredentialOrLink(
        GeneratePlayerCredentialOrLinkDto dto);
    Task<CallResult<UnlinkProviderResponseDto>> UnlinkProvider(UnlinkProviderDto dto);
    Task<CallResult<GetAuthRecoveryTokenResponseDto>> GetAuthRecoveryToken(GetAuthRecoveryTokenDto dto);
    Task<CallResult<GetFacebookPublicProfilePictureUrlResponseDto>> GetFacebookPublicProfilePictureUrl(
        GetFacebookPublicProfilePictureUrlDto dto);
    Task<CallResult<DeletePlayerResponseDto>> DeletePlayer(DeletePlayerDto dto);
    Task<CallResult<SocialSignInResponseDto>> SocialSignIn(SocialSignInDto dto);
    /// <summary>
    /// Takes the same IdentityOfferDto as DeclineOffer, so a change to that type reaches both
    /// calls. The replies have separate types and separate envelopes.
    /// </summary>
    Task<CallResult<AcceptOfferResponseDto>> AcceptOffer(IdentityOfferDto dto);
    Task<CallResult<DeclineOfferResponseDto>> DeclineOffer(IdentityOfferDto dto);
    Task<CallResult<SignOutProviderResponseDto>> SignOutProvider(SignOutProviderDto dto);
    Task<CallResult<AckAccountSwitchResponseDto>> AckAccountSwitch(AckAccountSwitchDto dto);
    Task<CallResult<ResumeAccountSwitchResponseDto>> ResumeAccountSwitch(ResumeAccountSwitchDto dto);
    Task<CallResult<GetAuthSessionResponseDto>> GetAuthSession(GetAuthSessionDto dto);
    Task<CallResult<DevResetIdentityResponseDto>> DevResetIdentity(DevResetIdentityDto dto);
    Task<CallResult<ClaimPhoneResponseDto>> ClaimPhone(ClaimPhoneDto dto);
    Task<CallResult<SetEventProgressResponseDto>> SetEventProgress(SetEventProgressDto dto);
    Task<CallResult<ClaimStepRewardsResponseDto>> ClaimStepRewards(ClaimStepRewardsDto dto);
    Task<CallResult<FinalizeEventResponseDto>> FinalizeEvent(FinalizeEventDto dto);
    Task<CallResult<GetEventProgressResponseDto>> GetEventProgress(GetEventProgressDto dto);
    Task<CallResult<JoinEventLobbyResponseDto>> JoinEventLobby(JoinEventLobbyDto dto);
    Task<CallResult<GetEventLobbyResponseDto>> GetEventLobby(GetEventLobbyDto dto);
    Task<CallResult<SetPlayerProgressResponseDto>> SetPlayerProgress(SetPlayerProgressDto dto);
    Task<CallResult<GetPlayerProgressResponseDto>> GetPlayerProgress(GetPlayerProgressDto dto);
    Task<CallResult<UpdatePlayerProfileResponseDto>> UpdatePlayerProfile(UpdatePlayerProfileDto dto);
    Task<CallResult<UpdatePlayerSaveResponseDto>> UpdatePlayerSave(UpdatePlayerSaveDto dto);
    Task<CallResult<GetPlayerSaveResponseDto>> GetPlayerSave(GetPlayerSaveDto dto);
    Task<CallResult<GetLeaderboardsResponseDto>> GetLeaderboards(GetLeaderboardsDto dto);
    Task<CallResult<GetRemoteConfigResponseDto>> GetRemoteConfig(GetRemoteConfigDto dto);
    Task<CallResult<GetBakedDataResponseDto>> GetBakedData(GetBakedDataDto dto);
    Task<CallResult<AdvertiseTestDeviceResponseDto>> AdvertiseTestDevice(AdvertiseTestDeviceDto dto);
    Task<CallResult<GetNewsFeedResponseDto>> GetNewsFeed(GetNewsFeedDto dto);
    Task<CallResult<GetShopResponseDto>> GetShop(GetShopDto dto);
    Task<CallResult<GetIAPRecordsResponseDto>> GetIAPRecords(GetIAPRecordsDto dto);
    Task<CallResult<SaveIAPRecordsResponseDto>> SaveIAPRecords(SaveIAPRecordsDto dto);
    Task<CallResult<ReportReferralAttributionResponseDto>> ReportReferralAttribution(ReportReferralAttributionDto dto);
    /// <summary>
    /// Easily confused with the next call: this one says "Referral" and is singular, the next says
    /// "Referee" and is plural. Their request and response types differ in the same way.
    /// </summary>
    Task<CallResult<GetReferralAttributionResponseDto>> GetReferralAttribution(GetReferralAttributionDto dto);
    Task<CallResult<GetRefereeAttributionsResponseDto>> GetRefereeAttributions(GetRefereeAttributionsDto dto);
}
