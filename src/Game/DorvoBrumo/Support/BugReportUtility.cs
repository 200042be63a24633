using System.IO.Compression;
using Engine.Loop;

namespace DorvoBrumo.Support;

/// <summary>Sends a report to support: a ticket on the server, and a zip with the logs and a description of the device.</summary>
public static partial class BugReportUtility
{
    public const string UserTopic = "user-bug-report";

    const string FinalInfoName = "final_info.json";
    const long MaxRawLogBytes = 50 << 20;

    static BugReportUtility() => FreshStart.Add(static () => IsSending = false);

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

    static void NotifyTicketCreated(Action<BugReportTicket>? onTicketCreated, SupportTicketResponse response)
    {
        try { onTicketCreated?.Invoke(new BugReportTicket(response.TicketId ?? "", response.DownloadUrl ?? "")); }
        catch (Exception exception) { LogFailure("Bug report onTicketCreated callback failed", exception); }
    }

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
