using System.IO.Compression;
using System.Text.Json;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Auth;
using Engine.Loop;

namespace DorvoBrumo.Support;

/// <summary>Sends a report to support: a ticket on the server, and a zip with the logs and a description of the device.</summary>
public static class BugReportUtility
{
    public const string UserTopic = "user-bug-report";
    const string FinalInfoName = "final_info.json";
    const long MaxRawLogBytes = 50 << 20;
    const int TokenWaitSeconds = 30;
    const int UploadTimeoutSeconds = 120;
    const string HubPath = "/game";

    public static bool IsSending { get; private set; }

    public static void SendAutomated(string context, string? details = null) =>
        SendAsync("automated-bug-report", string.IsNullOrEmpty(details) ? $"[!] {context}" : $"[!] {context} | {details}").Forget();

    /// <summary>True if the ticket was opened and the logs have arrived. Never fails; one report is sent at a time.</summary>
    /// <param name="onTicketCreated">Called before the upload, which may still fail.</param>
    /// <param name="helpshift">The ticket belongs to a conversation in the support SDK.</param>
    /// <param name="commandId">Of the support's command that has asked for the report.</param>
    public static async Promise<bool> SendAsync(
        string topic, string message, bool devTest = false, Action<BugReportTicket>? onTicketCreated = null,
        CancellationToken cancellationToken = default, bool helpshift = false, string? commandId = null)
    {
        if (IsSending)
        {
            Log.Warning("[Backend] Bug report send skipped: another send is already in flight.");
            return false;
        }

        IsSending = true;
        string? zipPath = null;
        try
        {
            await Promise.Yield();
            string address = ResolveRestBaseUrl() + (helpshift ? "/api/support/helpshift/tickets" : "/api/support/tickets");
            string? idToken = await WaitForIdTokenAsync(cancellationToken);
            cancellationToken.ThrowIfCancellationRequested();
            if (string.IsNullOrWhiteSpace(idToken))
            {
                Log.Warning("[Backend] Bug report send timed out waiting for Firebase authentication.");
                return false;
            }

            zipPath = await PackAsync(BugReportInfo.GetFinalInfoJson(message));
            string request = DescribeTicket(topic, message, devTest, commandId);
            var ticket = await CreateSupportTicketAsync(address, request, idToken, cancellationToken);
            NotifyTicketCreated(onTicketCreated, ticket);
            await UploadLogsZipAsync(ticket, zipPath, cancellationToken);
            Log.Message($"[Backend] Bug report ticket '{ticket.TicketId}' uploaded successfully.");
            return true;
        }
        catch (Exception exception)
        {
            var cause = exception.GetBaseException();
            Log.Warning(cause is OperationCanceledException
                ? "[Backend] Bug report send cancelled by the caller."
                : "[Backend] Bug report send failed: " + cause.Message);
            return false;
        }
        finally
        {
            TryDeleteFile(zipPath);
            IsSending = false;
        }
    }

    /// <summary>Logs a failure that only makes the report less complete.</summary>
    internal static void LogFailure(string what, Exception cause) =>
        Log.Exception(new InvalidOperationException("[Backend] " + what, cause));

    /// <summary>Support lives beside the hub: "https://host/eu/game" gives "https://host/eu".</summary>
    static string ResolveRestBaseUrl()
    {
        string hub = BackendService.Instance.ResolvedHubUrl is { Length: > 0 } resolved ? resolved : BackendConfig.GetUrl("");
        if (string.IsNullOrWhiteSpace(hub)) throw new InvalidOperationException("Backend support ticket base URL is empty.");
        string address = hub.Trim().TrimEnd('/');
        if (address.EndsWith(HubPath, StringComparison.OrdinalIgnoreCase)) address = address[..^HubPath.Length];
        return RequireSafe(address, "support ticket base URL");
    }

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

    /// <summary>The path of the zip; null if there is none.</summary>
    static async Promise<string?> PackAsync(string finalInfo)
    {
        string? path = null;
        try
        {
            path = await LogFileUtils.ZipLogsAsync(MaxRawLogBytes);
            await Task.Run(() =>
            {
                using var zip = ZipFile.Open(path, ZipArchiveMode.Update);
                using var entry = new StreamWriter(zip.CreateEntry(FinalInfoName, CompressionLevel.Optimal).Open());
                entry.Write(finalInfo);
            });
        }
        catch (Exception exception)
        {
            LogFailure(
                path == null
                    ? "Failed to zip logs for bug report"
                    : $"Failed to write bug report {FinalInfoName} to zip", exception);
        }

        return path;
    }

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

    static void NotifyTicketCreated(Action<BugReportTicket>? onTicketCreated, SupportTicketResponse response)
    {
        try { onTicketCreated?.Invoke(new BugReportTicket(response.TicketId ?? "", response.DownloadUrl ?? "")); }
        catch (Exception exception) { LogFailure("Bug report onTicketCreated callback failed", exception); }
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

    /// <summary>Both requests of a report carry secrets, so they need HTTPS unless the host is this machine.</summary>
    static string RequireSafe(string address, string what) => WebAddress.IsSafe(address)
        ? address
        : throw new InvalidOperationException($"The {what} is refused: expected https, or http on this machine.");

    static void TryDeleteFile(string? path)
    {
        try
        {
            if (File.Exists(path)) File.Delete(path);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            LogFailure($"Failed to delete temporary bug report file '{path}'", exception);
        }
    }
}

/// <summary>A ticket that the server has opened.</summary>
/// <param name="LogsUrl">Where support can fetch the logs; may be empty.</param>
public sealed record BugReportTicket(string TicketId, string LogsUrl);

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
