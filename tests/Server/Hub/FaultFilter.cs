using Microsoft.AspNetCore.SignalR;

namespace Server;

/// <summary>A filter around every hub call: records it, and delays or drops its response.</summary>
sealed class FaultFilter(TestServer server) : IHubFilter
{
    public async ValueTask<object?> InvokeMethodAsync(
        HubInvocationContext call, Func<HubInvocationContext, ValueTask<object?>> next)
    {
        object? answer;
        try { answer = await next(call); }
        finally { server.Calls.Enqueue(call.HubMethodName); }

        if (await server.Faults.BeforeAnswerAsync(call.HubMethodName, call.Context.ConnectionAborted)) return answer;
        TestServer.Cut(call.Context);
        await Task.Delay(Timeout.Infinite, call.Context.ConnectionAborted);
        return null;
    }
}
