using System.Runtime.CompilerServices;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>The server's methods. A failure of the transport throws; a refusal is an answer without success.</summary>
public sealed partial class GameHubConnection : IGameHubServer
{
    public Task<EchoResponse> Echo(EchoRequest dto) =>
        Invoke<EchoResponse>(nameof(Echo), dto);

    public Task<CallResult<ServerToClientTestResponseDto>> ServerToClientTest(ServerToClientTestDto dto) =>
        Call<ServerToClientTestResponseDto>(dto);

    public Task<CallResult<GetUtcNowResponseDto>> GetUtcNow(GetUtcNowDto dto) =>
        Call<GetUtcNowResponseDto>(dto);

    public Task<CallResult<TriggerGameExceptionResponseDto>> TriggerGameException(TriggerGameExceptionDto dto) =>
        Call<TriggerGameExceptionResponseDto>(dto);

    public Task<CallResult<TriggerExceptionResponseDto>> TriggerException(TriggerExceptionDto dto) =>
        Call<TriggerExceptionResponseDto>(dto);

    public Task<CallResult<GetServerStatusSummaryResponseDto>> GetServerStatusSummary(GetServerStatusSummaryDto dto) =>
        Call<GetServerStatusSummaryResponseDto>(dto);

    public Task<CallResult<PingResponseDto>> Ping(PingDto dto) =>
        Call<PingResponseDto>(dto);

    public Task<CallResult<GetPlayerResponseDto>> GetPlayer(GetPlayerDto dto) =>
        Call<GetPlayerResponseDto>(dto);

    public Task<CallResult<ReportAdEcpmResponseDto>> ReportAdEcpm(ReportAdEcpmDto dto) =>
        Call<ReportAdEcpmResponseDto>(dto);

    public Task<CallResult<RegisterPlayerDeviceResponseDto>> RegisterPlayerDevice(RegisterPlayerDeviceDto dto) =>
        Call<RegisterPlayerDeviceResponseDto>(dto);

    public Task<CallResult<UnregisterPlayerDeviceResponseDto>> UnregisterPlayerDevice(UnregisterPlayerDeviceDto dto) =>
        Call<UnregisterPlayerDeviceResponseDto>(dto);

    public Task<CallResult<GeneratePlayerCredentialsResponseDto>> GeneratePlayerCredentials(GeneratePlayerCredentialsDto dto) =>
        Call<GeneratePlayerCredentialsResponseDto>(dto);

    public Task<CallResult<GeneratePlayerCredentialOrLinkResponseDto>> GeneratePlayerCredentialOrLink(
        GeneratePlayerCredentialOrLinkDto dto) =>
        Call<GeneratePlayerCredentialOrLinkResponseDto>(dto);

    public Task<CallResult<UnlinkProviderResponseDto>> UnlinkProvider(UnlinkProviderDto dto) =>
        Call<UnlinkProviderResponseDto>(dto);

    public Task<CallResult<GetAuthRecoveryTokenResponseDto>> GetAuthRecoveryToken(GetAuthRecoveryTokenDto dto) =>
        Call<GetAuthRecoveryTokenResponseDto>(dto);

    public Task<CallResult<GetFacebookPublicProfilePictureUrlResponseDto>> GetFacebookPublicProfilePictureUrl(
        GetFacebookPublicProfilePictureUrlDto dto) =>
        Call<GetFacebookPublicProfilePictureUrlResponseDto>(dto);

    public Task<CallResult<DeletePlayerResponseDto>> DeletePlayer(DeletePlayerDto dto) =>
        Call<DeletePlayerResponseDto>(dto);

    public Task<CallResult<SocialSignInResponseDto>> SocialSignIn(SocialSignInDto dto) =>
        Call<SocialSignInResponseDto>(dto);

    public Task<CallResult<AcceptOfferResponseDto>> AcceptOffer(IdentityOfferDto dto) =>
        Call<AcceptOfferResponseDto>(dto);

    public Task<CallResult<DeclineOfferResponseDto>> DeclineOffer(IdentityOfferDto dto) =>
        Call<DeclineOfferResponseDto>(dto);

    public Task<CallResult<SignOutProviderResponseDto>> SignOutProvider(SignOutProviderDto dto) =>
        Call<SignOutProviderResponseDto>(dto);

    public Task<CallResult<AckAccountSwitchResponseDto>> AckAccountSwitch(AckAccountSwitchDto dto) =>
        Call<AckAccountSwitchResponseDto>(dto);

    public Task<CallResult<ResumeAccountSwitchResponseDto>> ResumeAccountSwitch(ResumeAccountSwitchDto dto) =>
        Call<ResumeAccountSwitchResponseDto>(dto);

    public Task<CallResult<GetAuthSessionResponseDto>> GetAuthSession(GetAuthSessionDto dto) =>
        Call<GetAuthSessionResponseDto>(dto);

    public Task<CallResult<DevResetIdentityResponseDto>> DevResetIdentity(DevResetIdentityDto dto) =>
        Call<DevResetIdentityResponseDto>(dto);

    public Task<CallResult<ClaimPhoneResponseDto>> ClaimPhone(ClaimPhoneDto dto) =>
        Call<ClaimPhoneResponseDto>(dto);

    public Task<CallResult<SetEventProgressResponseDto>> SetEventProgress(SetEventProgressDto dto) =>
        Call<SetEventProgressResponseDto>(dto);

    public Task<CallResult<ClaimStepRewardsResponseDto>> ClaimStepRewards(ClaimStepRewardsDto dto) =>
        Call<ClaimStepRewardsResponseDto>(dto);

    public Task<CallResult<FinalizeEventResponseDto>> FinalizeEvent(FinalizeEventDto dto) =>
        Call<FinalizeEventResponseDto>(dto);

    public Task<CallResult<GetEventProgressResponseDto>> GetEventProgress(GetEventProgressDto dto) =>
        Call<GetEventProgressResponseDto>(dto);

    public Task<CallResult<JoinEventLobbyResponseDto>> JoinEventLobby(JoinEventLobbyDto dto) =>
        Call<JoinEventLobbyResponseDto>(dto);

    public Task<CallResult<GetEventLobbyResponseDto>> GetEventLobby(GetEventLobbyDto dto) =>
        Call<GetEventLobbyResponseDto>(dto);

    public Task<CallResult<SetPlayerProgressResponseDto>> SetPlayerProgress(SetPlayerProgressDto dto) =>
        Call<SetPlayerProgressResponseDto>(dto);

    public Task<CallResult<GetPlayerProgressResponseDto>> GetPlayerProgress(GetPlayerProgressDto dto) =>
        Call<GetPlayerProgressResponseDto>(dto);

    public Task<CallResult<UpdatePlayerProfileResponseDto>> UpdatePlayerProfile(UpdatePlayerProfileDto dto) =>
        Call<UpdatePlayerProfileResponseDto>(dto);

    public Task<CallResult<UpdatePlayerSaveResponseDto>> UpdatePlayerSave(UpdatePlayerSaveDto dto) =>
        Call<UpdatePlayerSaveResponseDto>(dto);

    public Task<CallResult<GetPlayerSaveResponseDto>> GetPlayerSave(GetPlayerSaveDto dto) =>
        Call<GetPlayerSaveResponseDto>(dto);

    public Task<CallResult<GetLeaderboardsResponseDto>> GetLeaderboards(GetLeaderboardsDto dto) =>
        Call<GetLeaderboardsResponseDto>(dto);

    public Task<CallResult<GetRemoteConfigResponseDto>> GetRemoteConfig(GetRemoteConfigDto dto) =>
        Call<GetRemoteConfigResponseDto>(dto);

    public Task<CallResult<GetBakedDataResponseDto>> GetBakedData(GetBakedDataDto dto) =>
        Call<GetBakedDataResponseDto>(dto);

    public Task<CallResult<AdvertiseTestDeviceResponseDto>> AdvertiseTestDevice(AdvertiseTestDeviceDto dto) =>
        Call<AdvertiseTestDeviceResponseDto>(dto);

    public Task<CallResult<GetNewsFeedResponseDto>> GetNewsFeed(GetNewsFeedDto dto) =>
        Call<GetNewsFeedResponseDto>(dto);

    public Task<CallResult<GetShopResponseDto>> GetShop(GetShopDto dto) =>
        Call<GetShopResponseDto>(dto);

    public Task<CallResult<GetIAPRecordsResponseDto>> GetIAPRecords(GetIAPRecordsDto dto) =>
        Call<GetIAPRecordsResponseDto>(dto);

    public Task<CallResult<SaveIAPRecordsResponseDto>> SaveIAPRecords(SaveIAPRecordsDto dto) =>
        Call<SaveIAPRecordsResponseDto>(dto);

    public Task<CallResult<ReportReferralAttributionResponseDto>> ReportReferralAttribution(ReportReferralAttributionDto dto) =>
        Call<ReportReferralAttributionResponseDto>(dto);

    public Task<CallResult<GetReferralAttributionResponseDto>> GetReferralAttribution(GetReferralAttributionDto dto) =>
        Call<GetReferralAttributionResponseDto>(dto);

    public Task<CallResult<GetRefereeAttributionsResponseDto>> GetRefereeAttributions(GetRefereeAttributionsDto dto) =>
        Call<GetRefereeAttributionsResponseDto>(dto);

    Task<CallResult<T>> Call<T>(object dto, [CallerMemberName] string method = "") => Invoke<CallResult<T>>(method, dto);
}
