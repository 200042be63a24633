using Microsoft.AspNetCore.SignalR.Client;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Communication.HubDtos.Client;

namespace DorvoBrumo.Backend;

/// <summary>The messages that the server pushes.</summary>
public sealed partial class GameHubConnection : IGameHubClient
{
    public event Action<OnTestMessageDto?>? TestMessageReceived;

    public event Action<OnEventLobbyUpdatedDto?>? EventLobbyUpdated;

    public event Action<OnAttributionResolvedDto?>? AttributionResolved;

    public event Action<GetShopResponseDto?>? ShopUpdated;

    public event Action<GetRemoteConfigResponseDto>? RemoteConfigChanged;

    public event Action<OnReferralAttributionUpdatedDto?>? ReferralAttributionUpdated;

    public event Action<NewsItemDto>? NewsReceived;

    public Task OnTestMessage(OnTestMessageDto? dto) =>
        LogAndRaise($"OnTestMessage: {dto?.Message}", () => TestMessageReceived?.Invoke(dto));

    public Task OnEventLobbyUpdated(OnEventLobbyUpdatedDto? dto) =>
        LogAndRaise($"OnEventLobbyUpdated: lobby={dto?.Lobby?.Id}", () => EventLobbyUpdated?.Invoke(dto));

    public Task OnAttributionResolved(OnAttributionResolvedDto? dto) => LogAndRaise(
        $"OnAttributionResolved: status={dto?.Attribution?.Status} campaign='{dto?.Attribution?.Campaign}'",
        () => AttributionResolved?.Invoke(dto));

    public Task OnShopUpdated(GetShopResponseDto? dto) => LogAndRaise(
        $"OnShopUpdated received: storefront={dto?.StorefrontKey} offers={dto?.Offers?.Count ?? 0}",
        () => ShopUpdated?.Invoke(dto));

    public Task OnRemoteConfigChanged(GetRemoteConfigResponseDto? dto) => LogAndRaise(
        $"OnRemoteConfigChanged: v'{dto?.Version}' values={dto?.Values?.Count ?? 0} assignments={dto?.Assignments?.Count ?? 0}",
        dto == null ? null : () => RemoteConfigChanged?.Invoke(dto));

    public Task OnReferralAttributionUpdated(OnReferralAttributionUpdatedDto? dto) =>
        LogAndRaise("OnReferralAttributionUpdated received.", () => ReferralAttributionUpdated?.Invoke(dto));

    public Task OnNewsReceived(OnNewsReceivedDto? dto) => LogAndRaise(
        $"OnNewsReceived: id={dto?.Item?.Id} topic={dto?.Item?.Topic}",
        dto?.Item is { } item ? () => NewsReceived?.Invoke(item) : null);

    void ListenToPushes()
    {
        m_connection.On<OnTestMessageDto?>(nameof(OnTestMessage), OnTestMessage);
        m_connection.On<OnEventLobbyUpdatedDto?>(nameof(OnEventLobbyUpdated), OnEventLobbyUpdated);
        m_connection.On<OnAttributionResolvedDto?>(nameof(OnAttributionResolved), OnAttributionResolved);
        m_connection.On<GetShopResponseDto?>(nameof(OnShopUpdated), OnShopUpdated);
        m_connection.On<GetRemoteConfigResponseDto?>(nameof(OnRemoteConfigChanged), OnRemoteConfigChanged);
        m_connection.On<OnReferralAttributionUpdatedDto?>(nameof(OnReferralAttributionUpdated), OnReferralAttributionUpdated);
        m_connection.On<OnNewsReceivedDto?>(nameof(OnNewsReceived), OnNewsReceived);
    }
}
