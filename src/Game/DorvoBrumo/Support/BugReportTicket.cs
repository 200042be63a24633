namespace DorvoBrumo.Support;

/// <summary>A ticket that the server has opened.</summary>
/// <param name="LogsUrl">Where support can fetch the logs; may be empty.</param>
public sealed record BugReportTicket(string TicketId, string LogsUrl);
