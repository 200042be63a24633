using System.Net;
using System.Net.WebSockets;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Engine.Logging;
using Engine.Loop;
using Microsoft.AspNetCore.Http.Connections;
using Microsoft.AspNetCore.Http.Connections.Client;
using Microsoft.AspNetCore.SignalR.Client;
using Microsoft.Extensions.DependencyInjection;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Communication.HubDtos.Client;
using ZarederIdeve.Contracts.MessagePackWire;

namespace DorvoBrumo.Backend;

/// <summary>
/// One connection to the game's server, which reconnects indefinitely when the transport is lost. It touches no game state: any
/// thread may use it, and its events are raised on the hub client's threads. A call throws if the transport fails; a refusal by the
/// server is an answer without success.
/// </summary>
public sealed partial class GameHubConnection : IAsyncDisposable, IGameHubClient, IGameHubServer
{
    static readonly TimeSpan s_answerTimeout = TimeSpan.FromSeconds(30);

    readonly HubConnection m_connection;
    readonly CancellationTokenSource m_disposal = new();
    readonly TimeProvider m_clock = Time.Provider;
    readonly Lock m_quietGate = new();
    int m_pendingCalls;
    long m_lastHeard;

    /// <summary>The first construction takes some tenths of a second, so keep it off the main thread.</summary>
    public GameHubConnection(HubSettings settings)
    {
        Settings = settings;
        var builder = new HubConnectionBuilder()
            .WithUrl(settings.Url, Configure)
            .WithAutomaticReconnect(new ForeverRetryPolicy(settings.RetryDelay));
        builder.Services.AddSingleton(WireFormat.CreateProtocol(settings.UseMessagePack));
        if (settings.UseMessagePack) _ = Task.Run(WireFormat.WarmUpSerializers);
        m_connection = builder.Build();
        ListenToPushes();
        m_connection.Reconnected += _ => LogAndRaise("Reconnected.", Reconnected);
        m_connection.Reconnecting += OnReconnecting;
        m_connection.Closed += OnClosed;
    }

    /// <summary>A lost transport is back.</summary>
    public event Action? Reconnected;

    /// <summary>The server has closed the connection, or it was disposed. Nothing is tried again.</summary>
    public event Action? Closed;

    public event Action<OnTestMessageDto?>? TestMessageReceived;

    public event Action<OnEventLobbyUpdatedDto?>? EventLobbyUpdated;

    public event Action<OnAttributionResolvedDto?>? AttributionResolved;

    public event Action<GetShopResponseDto?>? ShopUpdated;

    public event Action<GetRemoteConfigResponseDto>? RemoteConfigChanged;

    public event Action<OnReferralAttributionUpdatedDto?>? ReferralAttributionUpdated;

    public event Action<NewsItemDto>? NewsReceived;

    public HubSettings Settings { get; }

    // Not inlined: in the game's frame code it would load the hub client even where there is never a connection.
    public bool IsConnected
    {
        [MethodImpl(MethodImplOptions.NoInlining)]
        get => m_connection.State == HubConnectionState.Connected && !m_disposal.IsCancellationRequested;
    }

    public bool IsReconnecting => m_connection.State == HubConnectionState.Reconnecting && !m_disposal.IsCancellationRequested;

    public bool IsClosed { get; private set; }

    /// <summary>How long the server has been silent while a call is pending; null if none is.</summary>
    public TimeSpan? QuietWhileWaiting
    {
        get
        {
            lock (m_quietGate) return m_pendingCalls > 0 ? m_clock.GetElapsedTime(m_lastHeard) : null;
        }
    }

    /// <summary>The HTTP status with which the server refused the connection, if that is why it failed.</summary>
    public static HttpStatusCode? RefusalOf(Exception? failure) => failure switch
    {
        null => null,
        HttpRequestException { StatusCode: { } status } => status,
        // Without negotiation the status appears only in the exception's message.
        WebSocketException when QuotedStatus().Match(failure.Message) is { Success: true } match =>
            Enum.Parse<HttpStatusCode>(match.Groups[1].Value),
        _ => RefusalOf(failure.InnerException),
    };

    public async Task ConnectAsync(CancellationToken cancellationToken)
    {
        await m_connection.StartAsync(cancellationToken).ConfigureAwait(false);
        Heard();
    }

    public async ValueTask DisposeAsync()
    {
        await m_disposal.CancelAsync().ConfigureAwait(false);
        await m_connection.DisposeAsync().ConfigureAwait(false);
    }

    /// <summary>Always ends in a later turn of the main thread, so that callers act alike however quick the server is.</summary>
    /// <exception cref="TimeoutException">The server is there, and has not answered within 30 seconds.</exception>
    public async Task<T> Invoke<T>(string method, object dto) => await CallAsync<T>(method, dto)
        .ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.ForceYielding);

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

    async Task<T> CallAsync<T>(string method, object dto)
    {
        lock (m_quietGate)
        {
            // A further call must not hide a silence that began earlier.
            if (m_pendingCalls++ == 0) Heard();
        }

        using var timeout = new CancellationTokenSource(s_answerTimeout, m_clock);
        try
        {
            return await m_connection.InvokeAsync<T>(method, dto, timeout.Token).ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (timeout.IsCancellationRequested)
        {
            throw new TimeoutException($"No answer within {s_answerTimeout.TotalSeconds:0} seconds.");
        }
        finally
        {
            lock (m_quietGate)
            {
                if (!timeout.IsCancellationRequested) Heard();
                m_pendingCalls--;
            }
        }
    }

    void Heard()
    {
        lock (m_quietGate) m_lastHeard = m_clock.GetTimestamp();
    }

    void Configure(HttpConnectionOptions options)
    {
        HubTransport.StayAt(new Uri(Settings.Url), options);
        if (Settings.WebSocketsOnly) (options.SkipNegotiation, options.Transports) = (true, HttpTransportType.WebSockets);
        foreach (var (name, value) in Settings.Headers()) options.Headers[name] = value;
        // Fetching a token can take long, and disposal waits for the call that needs it.
        if (Settings.AccessTokenProvider is { } token) options.AccessTokenProvider = () => token().WaitAsync(m_disposal.Token);
    }

    Task OnReconnecting(Exception? cause)
    {
        Log(LogType.Warning, $"Connection lost, auto-reconnecting: {cause?.GetType().Name}: {cause?.Message}");
        return Task.CompletedTask;
    }

    Task OnClosed(Exception? cause)
    {
        IsClosed = true;
        if (cause == null) Log(LogType.Log, "Connection closed.");
        else Log(LogType.Warning, $"Connection closed: {cause.GetType().Name}: {cause.Message}");
        Closed?.Invoke();
        return Task.CompletedTask;
    }

    /// <summary>Logs a message from the server and passes it on.</summary>
    Task LogAndRaise(string line, Action? raise)
    {
        Heard();
        Log(LogType.Log, line);
        raise?.Invoke();
        return Task.CompletedTask;
    }

    void Log(LogType type, string line)
    {
        if (!m_disposal.IsCancellationRequested) EngineLog.Write(type, "[Backend] " + line);
    }

    [GeneratedRegex(@"'([0-9]{3})'")]
    private static partial Regex QuotedStatus();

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

    Task<CallResult<T>> Call<T>(object dto, [CallerMemberName] string method = "") => Invoke<CallResult<T>>(method, dto);

    sealed class ForeverRetryPolicy(Func<long, TimeSpan> delay) : IRetryPolicy
    {
        public TimeSpan? NextRetryDelay(RetryContext retryContext) => delay(retryContext.PreviousRetryCount);
    }
}
