/*
 * Lists closed CallResult types as members of a MessagePack object, so that code generation which
 * follows the members of such objects meets each envelope as a concrete type. Where code can't be
 * emitted at run time, a generic envelope that was never met ahead of time would have no
 * formatter. The properties need no values; their declared types do the work. Together with
 * WireAotHints this covers the CallResult replies of IGameHubServer, and beyond shop and sign-in
 * it also holds those for baked data, news, test devices and ad reports.
 */
using MessagePack;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>Never sent: names the envelopes of shop and sign-in for ahead-of-time compilation.</summary>
[MessagePackObject]
public sealed class MonetizationWireAotHints
{
    [Key(0)] public CallResult<GetIAPRecordsResponseDto>? Hint_GetIAPRecordsResponseDto { get; set; }
    /// <summary>
    /// Integer keys are slots in an array, so they must be unique but may have gaps: 1, 2, 3, 5 and
    /// 15 are unused here. Numbers are independent of those in WireAotHints, where 4 is another
    /// envelope.
    /// </summary>
    [Key(4)] public CallResult<SaveIAPRecordsResponseDto>? Hint_SaveIAPRecordsResponseDto { get; set; }
    [Key(6)] public CallResult<GetBakedDataResponseDto>? Hint_GetBakedDataResponseDto { get; set; }
    /// <summary>
    /// Not the same envelope as the next one, whose name has "Credentials" in the plural; both are
    /// needed.
    /// </summary>
    [Key(7)]
    public CallResult<GeneratePlayerCredentialOrLinkResponseDto>? Hint_GeneratePlayerCredentialOrLinkResponseDto { get; set; }
    [Key(8)] public CallResult<GeneratePlayerCredentialsResponseDto>? Hint_GeneratePlayerCredentialsResponseDto { get; set; }
    [Key(9)] public CallResult<GetAuthRecoveryTokenResponseDto>? Hint_GetAuthRecoveryTokenResponseDto { get; set; }
    [Key(10)]
    public CallResult<GetFacebookPublicProfilePictureUrlResponseDto>?
        Hint_GetFacebookPublicProfilePictureUrlResponseDto
    { get; set; }
    [Key(11)] public CallResult<UnlinkProviderResponseDto>? Hint_UnlinkProviderResponseDto { get; set; }
    [Key(12)] public CallResult<GetRefereeAttributionsResponseDto>? Hint_GetRefereeAttributionsResponseDto { get; set; }
    [Key(13)] public CallResult<GetReferralAttributionResponseDto>? Hint_GetReferralAttributionResponseDto { get; set; }
    [Key(14)] public CallResult<ReportReferralAttributionResponseDto>? Hint_ReportReferralAttributionResponseDto { get; set; }
    [Key(16)] public CallResult<GetShopResponseDto>? Hint_GetShopResponseDto { get; set; }
    [Key(17)] public CallResult<AdvertiseTestDeviceResponseDto>? Hint_AdvertiseTestDeviceResponseDto { get; set; }
    [Key(18)] public CallResult<DeletePlayerResponseDto>? Hint_DeletePlayerResponseDto { get; set; }
    [Key(19)] public CallResult<AcceptOfferResponseDto>? Hint_AcceptOfferResponseDto { get; set; }
    [Key(20)] public CallResult<AckAccountSwitchResponseDto>? Hint_AckAccountSwitchResponseDto { get; set; }
    [Key(21)] public CallResult<DeclineOfferResponseDto>? Hint_DeclineOfferResponseDto { get; set; }
    [Key(22)] public CallResult<DevResetIdentityResponseDto>? Hint_DevResetIdentityResponseDto { get; set; }
    [Key(23)] public CallResult<GetAuthSessionResponseDto>? Hint_GetAuthSessionResponseDto { get; set; }
    [Key(24)] public CallResult<ResumeAccountSwitchResponseDto>? Hint_ResumeAccountSwitchResponseDto { get; set; }
    [Key(25)] public CallResult<SignOutProviderResponseDto>? Hint_SignOutProviderResponseDto { get; set; }
    [Key(26)] public CallResult<SocialSignInResponseDto>? Hint_SocialSignInResponseDto { get; set; }
    [Key(27)] public CallResult<ClaimPhoneResponseDto>? Hint_ClaimPhoneResponseDto { get; set; }
    [Key(28)] public CallResult<GetNewsFeedResponseDto>? Hint_GetNewsFeedResponseDto { get; set; }
    /// <summary>
    /// Holds the highest key, so an entry added after it can take 30.
    /// </summary>
    [Key(29)] public CallResult<ReportAdEcpmResponseDto>? Hint_ReportAdEcpmResponseDto { get; set; }
}
