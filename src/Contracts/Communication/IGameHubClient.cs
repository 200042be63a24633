/*
 * Declares one method per push message, each with a single DTO that can be null.
 */
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Communication.HubDtos.Client;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>The messages that the server pushes to the game.</summary>
public interface IGameHubClient
{
    Task OnTestMessage(OnTestMessageDto? dto);
    Task OnEventLobbyUpdated(OnEventLobbyUpdatedDto? dto);
    Task OnAttributionResolved(OnAttributionResolvedDto? dto);
    Task OnShopUpdated(GetShopResponseDto? dto);
    /// <summary>
    /// The same type answers requests, so it also allows NotModified and null Values; a handler
    /// must not count on settings being there.
    /// </summary>
    Task OnRemoteConfigChanged(GetRemoteConfigResponseDto? dto);
    Task OnReferralAttributionUpdated(OnReferralAttributionUpdatedDto? dto);
    Task OnNewsReceived(OnNewsReceivedDto? dto);
}
