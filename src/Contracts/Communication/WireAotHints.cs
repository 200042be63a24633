/*
 * Lists closed CallResult types as members of a MessagePack object, so that code generation which
 * follows such members meets each envelope with its concrete response type. Nothing has to create
 * an instance or fill in a property, as the declarations alone name the types.
 * MonetizationWireAotHints does the same for the remaining CallResult replies of IGameHubServer.
 * An envelope missing from both could compile and still fail where formatters can't be built at
 * run time.
 */
using MessagePack;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>Never sent: names the envelopes of the core calls for ahead-of-time compilation.</summary>
[MessagePackObject]
public sealed class WireAotHints
{
    /// <summary>
    /// Keys run from 0 to 24 without a gap. Each must be unique within this class, but the same
    /// numbers are used for other envelopes in MonetizationWireAotHints.
    /// </summary>
    [Key(0)] public CallResult<ClaimStepRewardsResponseDto>? Hint_ClaimStepRewardsResponseDto { get; set; }
    [Key(1)] public CallResult<FinalizeEventResponseDto>? Hint_FinalizeEventResponseDto { get; set; }
    [Key(2)] public CallResult<GetEventLobbyResponseDto>? Hint_GetEventLobbyResponseDto { get; set; }
    [Key(3)] public CallResult<GetEventProgressResponseDto>? Hint_GetEventProgressResponseDto { get; set; }
    [Key(4)] public CallResult<GetLeaderboardsResponseDto>? Hint_GetLeaderboardsResponseDto { get; set; }
    /// <summary>
    /// This envelope and the next two, for lookups by provider and by short id, belong to no call
    /// of IGameHubServer. Checking this list against that interface alone would make them look
    /// superfluous.
    /// </summary>
    [Key(5)] public CallResult<GetPlayerByIdResponseDto>? Hint_GetPlayerByIdResponseDto { get; set; }
    [Key(6)] public CallResult<GetPlayerByProviderResponseDto>? Hint_GetPlayerByProviderResponseDto { get; set; }
    [Key(7)] public CallResult<GetPlayerByShortIdResponseDto>? Hint_GetPlayerByShortIdResponseDto { get; set; }
    [Key(8)] public CallResult<GetPlayerProgressResponseDto>? Hint_GetPlayerProgressResponseDto { get; set; }
    [Key(9)] public CallResult<GetPlayerResponseDto>? Hint_GetPlayerResponseDto { get; set; }
    [Key(10)] public CallResult<GetPlayerSaveResponseDto>? Hint_GetPlayerSaveResponseDto { get; set; }
    [Key(11)] public CallResult<GetRemoteConfigResponseDto>? Hint_GetRemoteConfigResponseDto { get; set; }
    [Key(12)] public CallResult<GetServerStatusSummaryResponseDto>? Hint_GetServerStatusSummaryResponseDto { get; set; }
    [Key(13)] public CallResult<GetUtcNowResponseDto>? Hint_GetUtcNowResponseDto { get; set; }
    [Key(14)] public CallResult<JoinEventLobbyResponseDto>? Hint_JoinEventLobbyResponseDto { get; set; }
    [Key(15)] public CallResult<PingResponseDto>? Hint_PingResponseDto { get; set; }
    [Key(16)] public CallResult<RegisterPlayerDeviceResponseDto>? Hint_RegisterPlayerDeviceResponseDto { get; set; }
    [Key(17)] public CallResult<ServerToClientTestResponseDto>? Hint_ServerToClientTestResponseDto { get; set; }
    [Key(18)] public CallResult<SetEventProgressResponseDto>? Hint_SetEventProgressResponseDto { get; set; }
    [Key(19)] public CallResult<SetPlayerProgressResponseDto>? Hint_SetPlayerProgressResponseDto { get; set; }
    [Key(20)] public CallResult<TriggerExceptionResponseDto>? Hint_TriggerExceptionResponseDto { get; set; }
    [Key(21)] public CallResult<TriggerGameExceptionResponseDto>? Hint_TriggerGameExceptionResponseDto { get; set; }
    [Key(22)] public CallResult<UnregisterPlayerDeviceResponseDto>? Hint_UnregisterPlayerDeviceResponseDto { get; set; }
    [Key(23)] public CallResult<UpdatePlayerProfileResponseDto>? Hint_UpdatePlayerProfileResponseDto { get; set; }
    /// <summary>
    /// Holds the highest key, so an entry added after it can take 25.
    /// </summary>
    [Key(24)] public CallResult<UpdatePlayerSaveResponseDto>? Hint_UpdatePlayerSaveResponseDto { get; set; }
}
