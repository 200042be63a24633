/*
 * Uploads the logs as a support ticket, then opens Helpshift with the ticket's id and link in
 * custom fields. ContactSupportAsync runs the attempt: it turns away a second one, requests a
 * fresh unread count, waits for UploadLogsAsync, and on success hands the built config to Open,
 * which picks chat or FAQ by UnreadMessageCount. Without a ticket nothing opens, and the result
 * tells why.
 */
using DorvoBrumo.Backend;

namespace DorvoBrumo.Support;

/// <summary>Opens support with the logs attached, so that the agent sees them from the first message on.</summary>
public sealed partial class HelpshiftService
{
    [Authored] public string TicketTopic { get; set; } = BugReportUtility.UserTopic;

    [Authored] public string TicketMessage { get; set; } = "Helpshift conversation opened from Settings";

    /// <summary>How long the player is kept waiting for the report.</summary>
    [Authored] public float BackendTimeoutSeconds { get; set; } = 5;

    /// <summary>The custom field of the conversation that gets the link to the logs; blank for none.</summary>
    [Authored] public string LogsZipUrlFieldKey { get; set; } = "logs_zip_url";

    [Authored] public string TicketIdFieldKey { get; set; } = "support_ticket_id";

    /// <summary>
    /// True from the start of an attempt until its finally block, so that it is cleared after a
    /// failure too; meanwhile a second call returns Busy.
    /// </summary>
    public bool IsContactingSupport { get; private set; }

    /// <summary>Shows the conversation if an answer is waiting there, else the FAQ. Never fails.</summary>
    public async Promise<HelpshiftContactResult> ContactSupportAsync()
    {
        if (!EnsureInstalled(nameof(ContactSupportAsync))) return HelpshiftContactResult.NotInstalled;
        if (IsContactingSupport)
        {
            Log.Warning("[HelpshiftService] ContactSupportAsync ignored: already in progress.");
            return HelpshiftContactResult.Busy;
        }

        IsContactingSupport = true;
        try
        {
            // Only requests the count, which arrives later as an SDK event. Asking before the
            // upload gives it that time to come in before Open reads UnreadMessageCount.
            RefreshUnreadMessageCount(fetchFromServer: true);
            var (result, ticket) = await UploadLogsAsync();
            if (ticket != null) Open(BuildConversationConfig(ticket));
            return result;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return HelpshiftContactResult.BackendFailed;
        }
        finally
        {
            IsContactingSupport = false;
        }
    }

    async Promise<(HelpshiftContactResult, BugReportTicket?)> UploadLogsAsync()
    {
        BugReportTicket? ticket = null;
        bool? isSent = null;
        using var cancellation = new CancellationTokenSource();
        // Not awaited, so that the wait below can be limited in time; the outcome comes back
        // through the captured ticket and isSent.
        SendAsync(cancellation.Token).Forget();
        if (!await BackendClock.WaitUntilAsync(() => isSent != null, BackendTimeoutSeconds))
        {
            // A send that still ends after this writes to the captured locals only, so it can't
            // open anything late.
            cancellation.Cancel();
            Log.Warning(
                $"[HelpshiftService] Backend logs call exceeded {BackendTimeoutSeconds:0.#}s; cancelled — Helpshift not opened.");
            return (HelpshiftContactResult.BackendTimeout, null);
        }

        // The ticket arrives by callback, apart from the send's result, so both are checked: a
        // ticket from a failed send isn't used.
        if (isSent != true || ticket == null)
        {
            Log.Warning("[HelpshiftService] Backend logs call failed — Helpshift not opened.");
            return (HelpshiftContactResult.BackendFailed, null);
        }

        // An empty link is no failure: AddField drops it, and the result is still Opened.
        if (ticket.LogsUrl.Length == 0)
            Log.Warning($"[HelpshiftService] Support ticket '{ticket.TicketId}' has no logs link (backend downloadUrl missing); "
                + "attaching the ticket id only.");
        return (HelpshiftContactResult.Opened, ticket);

        async Promise SendAsync(CancellationToken token) => isSent = await BugReportUtility.SendAsync(
            TicketTopic, TicketMessage, onTicketCreated: created => ticket = created, cancellationToken: token, helpshift: true);
    }

    void Open(Dictionary<string, object>? config)
    {
        if (UnreadMessageCount == 0)
        {
            ShowFAQs(config);
            return;
        }

        Log.Message($"[HelpshiftService] Opening the Helpshift chat: {UnreadMessageCount} unread agent message(s).");
        ShowConversation(config);
    }

    Dictionary<string, object>? BuildConversationConfig(BugReportTicket ticket)
    {
        var fields = new Dictionary<string, object>();
        AddField(TicketIdFieldKey, "singleline", ticket.TicketId);
        AddField(LogsZipUrlFieldKey, "multiline", ticket.LogsUrl);
        // With the default keys, ticket "T1" without a link gives cifs = { support_ticket_id: {
        // type: singleline, value: T1 } }. If no field is left, the config is null.
        return fields.Count > 0 ? new() { ["cifs"] = fields } : null;

        void AddField(string key, string type, string value)
        {
            // Blank keys switch a field off. Should both keys be the same after trimming, the link
            // replaces the id, as it is added last.
            if (value.Length > 0 && !string.IsNullOrWhiteSpace(key))
                fields[key.Trim()] = new Dictionary<string, string> { ["type"] = type, ["value"] = value };
        }
    }
}
