namespace DorvoBrumo.Support;

/// <summary>The server's answer to a new ticket. Its address and headers grant the upload, so they are never logged.</summary>
public sealed class SupportTicketResponse
{
    public string? UploadUrl { get; init; } = "";

    public string? FileName { get; init; } = "";

    public string? DownloadUrl { get; init; } = "";

    public string? TicketId { get; init; } = "";

    public DateTime ExpiresAt { get; init; }

    /// <summary>To be sent with the upload.</summary>
    public Dictionary<string, string>? Headers { get; init; } = [];

    public string? Message { get; init; } = "";
}
