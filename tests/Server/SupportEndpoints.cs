/*
 * Handles a bug report in two requests. OpenAsync stores a ticket for the session's player and
 * replies with an upload address and key; TakeLogsAsync finds the ticket by that key, without a
 * session, and stores the body as its zip. Both finish through MayAnswerAsync, which records the
 * call and may drop the answer.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Server;

/// <summary>Opens tickets, and takes the logs that belong to them.</summary>
sealed class SupportEndpoints(TestServer server)
{
    const string LogsPath = "/logs";
    const string UploadKeyHeader = "X-Upload-Key";

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/api/support/tickets", OpenAsync);
        routes.MapPost("/api/support/helpshift/tickets", OpenAsync);
        routes.MapPut(LogsPath, TakeLogsAsync);
    }

    async Task OpenAsync(HttpContext context)
    {
        // Read before taking the lock, within which nothing can be awaited.
        string request = await new StreamReader(context.Request.Body).ReadToEndAsync();
        var ticket = server.Read(state =>
        {
            if (state.SessionOf(context) is not { IsRevoked: false } session) return null;
            state.Tickets.Add(new SupportTicket(state.NewId("ticket"), session.PlayerId, context.Request.Path, request));
            return state.Tickets[^1];
        });
        if (!await MayAnswerAsync(context, isAllowed: ticket != null)) return;
        await context.Response.WriteAsJsonAsync(new
        {
            TicketId = ticket!.Id,
            FileName = ticket.Id + ".zip",
            UploadUrl = server.Read(state => state.LogsUrl) ?? server.Address + LogsPath,
            DownloadUrl = $"{server.Address}{LogsPath}/{ticket.Id}",
            Headers = new Dictionary<string, string> { [UploadKeyHeader] = ticket.UploadKey },
        });
    }

    async Task TakeLogsAsync(HttpContext context)
    {
        using var zip = new MemoryStream();
        await context.Request.Body.CopyToAsync(zip);
        var ticket = server.Read(state => state.Tickets.Find(each => each.UploadKey == context.Request.Headers[UploadKeyHeader]));
        // Stored before the answer, so the logs are kept even if Faults drops it. A repeated
        // upload replaces them; an unknown key changes nothing.
        server.Change(_ => ticket?.Zip = zip.ToArray());
        await MayAnswerAsync(context, isAllowed: ticket != null);
    }

    /// <summary>
    /// True if the caller may still write a body. False means that the response is finished, either
    /// as a 401 or by aborting the connection.
    /// </summary>
    async Task<bool> MayAnswerAsync(HttpContext context, bool isAllowed)
    {
        server.Calls.Enqueue(context.Request.Path);
        if (!isAllowed) context.Response.StatusCode = StatusCodes.Status401Unauthorized;
        if (await server.Faults.BeforeAnswerAsync(context.Request.Path, context.RequestAborted)) return isAllowed;
        context.Abort();
        return false;
    }
}
