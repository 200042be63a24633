using System.Text.Json;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Auth;
using Engine.Loop;

namespace DorvoBrumo.Support;

/// <summary>The two requests of a report. Both carry secrets, so they need HTTPS unless the host is this machine.</summary>
public static partial class BugReportUtility
{
    const int TokenWaitSeconds = 30;
    const int UploadTimeoutSeconds = 120;

    const string HubPath = "/game";

    /// <summary>Support lives beside the hub: "https://host/eu/game" gives "https://host/eu".</summary>
    static string ResolveRestBaseUrl()
    {
        string hub = BackendService.Instance.ResolvedHubUrl is { Length: > 0 } resolved ? resolved : BackendConfig.GetUrl("");
        if (string.IsNullOrWhiteSpace(hub)) throw new InvalidOperationException("Backend support ticket base URL is empty.");
        string address = hub.Trim().TrimEnd('/');
        if (address.EndsWith(HubPath, StringComparison.OrdinalIgnoreCase)) address = address[..^HubPath.Length];
        return RequireSafe(address, "support ticket base URL");
    }

    static string RequireSafe(string address, string what) => BackendConfig.IsSafeAddress(address)
        ? address
        : throw new InvalidOperationException($"The {what} is refused: expected https, or http on this machine.");

    /// <summary>Null if none has come in time.</summary>
    static async Task<string?> WaitForIdTokenAsync(CancellationToken cancellationToken)
    {
        using var timeout = new CancellationTokenSource(TimeSpan.FromSeconds(TokenWaitSeconds), Time.Provider);
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken, timeout.Token, App.ExitToken);
        try
        {
            while (true)
            {
                if (BackendService.Instance.Auth is { Mode: BackendAuthMode.Backend } auth)
                    return await auth.GetAccessTokenAsync(stop.Token);
                if (TryGetIdToken() is { } token) return token;
                await BackendClock.Delay(0.25, stop.Token);
            }
        }
        catch (Exception exception)
        {
            if (exception.GetBaseException() is not OperationCanceledException)
                LogFailure("Failed to get the backend access token", exception);
            return null;
        }
    }

    static string? TryGetIdToken() =>
        new[] { BackendAuth.Firebase?.IdToken, BackendService.FirebaseIdToken }
            .FirstOrDefault(token => !string.IsNullOrWhiteSpace(token));

    static string DescribeTicket(string topic, string message, bool devTest, string? commandId)
    {
        var request = new Dictionary<string, object>
        {
            ["topic"] = topic,
            ["message"] = message,
            ["platform"] = BackendService.PlatformName,
            ["sandbox"] = ApplicationUtility.IsSandbox,
            ["build"] = BugReportInfo.BuildNumber,
            ["devTest"] = devTest,
        };
        if (!string.IsNullOrEmpty(commandId))
        {
            request["commandId"] = commandId;
            if (CommonAnalyticsValues.DeviceId is { Length: > 0 } deviceId) request["deviceId"] = deviceId;
        }

        return JsonSerializer.Serialize(request, BugReportInfo.JsonOptions);
    }

    static async Task<SupportTicketResponse> CreateSupportTicketAsync(
        string address, string json, string idToken, CancellationToken cancellationToken)
    {
        var request = await WebRequest.PostJson(address, json, compress: false);
        request.SetHeader("Authorization", "Bearer " + idToken).SetHeader("QEB-Game-Id", BackendConfig.GameId);
        string answer = await SendCancellableAsync(request, "create support ticket", cancellationToken);
        var ticket = JsonSerializer.Deserialize<SupportTicketResponse>(answer, BugReportInfo.JsonOptions)
            ?? throw new InvalidDataException("Failed to deserialize support ticket response.");
        Log.Message($"[Backend] Support ticket created: ticketId='{ticket.TicketId}', fileName='{ticket.FileName}', "
            + $"message='{ticket.Message}'.");
        string? missing = string.IsNullOrEmpty(ticket.UploadUrl) ? "uploadUrl"
            : string.IsNullOrEmpty(ticket.FileName) ? "fileName" : null;
        return missing == null
            ? ticket
            : throw new InvalidDataException("Support ticket response missing upload target: " + missing);
    }

    static async Task UploadLogsZipAsync(SupportTicketResponse ticket, string? zipPath, CancellationToken cancellationToken)
    {
        if (!File.Exists(zipPath)) throw new FileNotFoundException($"Support logs zip not found at '{zipPath ?? "<null>"}'.");
        string address = RequireSafe(ticket.UploadUrl!, "upload address");
        byte[] zip = await File.ReadAllBytesAsync(zipPath, cancellationToken);
        var request = await WebRequest.PutZip(address, zip, compress: false, UploadTimeoutSeconds);
        foreach (var (name, value) in ticket.Headers ?? []) request.SetHeader(name, value);
        await SendCancellableAsync(request, "upload support logs zip", cancellationToken);
    }

    /// <summary>The text of a successful answer.</summary>
    static async Task<string> SendCancellableAsync(WebRequest request, string purpose, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        var result = await request.SendAsync(cancellationToken);
        cancellationToken.ThrowIfCancellationRequested();
        return result.Success
            ? result.ResponseText
            : throw new IOException($"Failed to {purpose}: {result.ResponseCode}, {result.ResponseError}, {result.ResponseText}");
    }
}
