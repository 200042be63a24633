using System.Runtime.CompilerServices;
using MessagePack;
using Microsoft.AspNetCore.SignalR;
using ZarederIdeve.Contracts.Communication.HubDtos.Client;
using ZarederIdeve.Contracts.MessagePackWire;

namespace Server;

/// <summary>The hub's methods; this file has those that test the connection. An instance is created for each call.</summary>
sealed partial class GameHub(TestServer server) : Hub<IGameHubClient>, IGameHubServer
{
    /// <summary>Valid only within <see cref="Answer"/>.</summary>
    ServerState State { get; set; } = null!;

    Session Session => (Session)Context.Items[nameof(Session)]!;

    Account Account => State.Accounts[Session.PlayerId];

    public override Task OnConnectedAsync()
    {
        Context.Items[nameof(Session)] = server.Read(state => state.SessionOf(Context.GetHttpContext()!));
        server.Connections[Context.ConnectionId] = Context;
        // The connection was accepted just before the server went down.
        if (server.Faults.IsAway) TestServer.Cut(Context);
        return Task.CompletedTask;
    }

    public override Task OnDisconnectedAsync(Exception? exception)
    {
        server.Connections.TryRemove(Context.ConnectionId, out _);
        return Task.CompletedTask;
    }

    public Task<EchoResponse> Echo(EchoRequest dto) =>
        Task.FromResult(new EchoResponse { Message = dto.Message, RequestId = dto.RequestId, Timestamp = server.Now });

    public async Task<CallResult<ServerToClientTestResponseDto>> ServerToClientTest(ServerToClientTestDto dto)
    {
        await Clients.Caller.OnTestMessage(new OnTestMessageDto("Hello"));
        return await Answer(() => new ServerToClientTestResponseDto());
    }

    public Task<CallResult<PingResponseDto>> Ping(PingDto dto) => Answer(() => new PingResponseDto());

    public Task<CallResult<GetUtcNowResponseDto>> GetUtcNow(GetUtcNowDto dto) => Answer(() => new GetUtcNowResponseDto(server.Now));

    public Task<CallResult<TriggerGameExceptionResponseDto>> TriggerGameException(TriggerGameExceptionDto dto) =>
        Answer<TriggerGameExceptionResponseDto>(() => throw new GameException(dto.Code, dto.Str));

    public Task<CallResult<TriggerExceptionResponseDto>> TriggerException(TriggerExceptionDto dto) =>
        throw new InvalidOperationException("The server was told to crash.");

    public Task<CallResult<GetServerStatusSummaryResponseDto>> GetServerStatusSummary(GetServerStatusSummaryDto dto) =>
        Answer(() => new GetServerStatusSummaryResponseDto(new ServerStatusSummary("test", "development", server.ConnectionCount)));

    /// <summary>
    /// Runs the work with exclusive access to the state, and wraps its result or <see cref="GameException"/> in an envelope.
    /// </summary>
    Task<CallResult<T>> Answer<T>(Func<T> work, [CallerMemberName] string method = "")
    {
        CallResult<T> result;
        try
        {
            server.Faults.ThrowIfDue(method);
            result = server.Read(state =>
            {
                // Otherwise a call from a game that disconnected long ago could still change the state.
                Context.ConnectionAborted.ThrowIfCancellationRequested();
                State = state;
                // A copy: the answer is written later, when another call may be changing what it refers to.
                var options = WireFormat.MessagePackOptions;
                return MessagePackSerializer.Deserialize<T>(MessagePackSerializer.Serialize(work(), options), options);
            });
        }
        catch (GameException e)
        {
            result = CallResultHelper.FromException<T>(e);
        }

        result.ServerProcessTime = server.Now;
        return Task.FromResult(result);
    }
}
