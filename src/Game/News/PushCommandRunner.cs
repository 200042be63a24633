using DorvoBrumo.Backend;
using DorvoBrumo.Support;
using Engine.Device;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.News;

/// <summary>Runs the support's commands one at a time, each at most once on this device however often it arrives.</summary>
/// <param name="liveIds">The ids in the current feed; these are never pruned from the done list.</param>
public sealed class PushCommandRunner(
    Func<HashSet<string>> liveIds, Action<string> trace, Action<string> warn, Action<Exception> error)
{
    const string DoneKey = "push_commands_done";
    const float SendPollSeconds = 0.25f;

    readonly Queue<(NewsItemDto Record, string? Owner)> m_queue = [];
    readonly HashSet<(string Id, string Kind)> m_loggedSkips = [];
    bool m_isRunning;

    /// <param name="feed">The newest first.</param>
    /// <param name="owner">The account whose news these are.</param>
    public void Offer(IEnumerable<NewsItemDto> feed, string? owner)
    {
        foreach (var record in feed.Reverse())
        {
            if (PushCommandRules.IsPushCommand(record) && !string.IsNullOrEmpty(record.Id)) m_queue.Enqueue((record, owner));
        }

        if (!m_isRunning) RunQueueAsync().Forget();
    }

    static bool IsSettledFor(string? owner) =>
        !string.IsNullOrEmpty(owner) && BackendService.Instance.IsSessionSettled && BackendService.Instance.PlayerId == owner;

    async Promise RunQueueAsync()
    {
        m_isRunning = true;
        while (m_queue.TryDequeue(out var next))
        {
            try { await RunOneAsync(next.Record, next.Owner); }
            catch (Exception e) { error(new InvalidOperationException($"Push command {next.Record.Id} failed.", e)); }
        }

        m_isRunning = false;
    }

    async Promise RunOneAsync(NewsItemDto record, string? owner)
    {
        if (Read(record) is not { } command || DoneSetIfDue(command, owner) is null) return;
        string id = command.ItemId;
        if (BugReportUtility.IsSending) trace($"Push command {id} waits for the bug report in flight.");
        while (BugReportUtility.IsSending) await Promise.Wait(SendPollSeconds);
        if (DoneSetIfDue(command, owner) is not { } done) return;

        // Recorded first: a crash or a failed upload must not run it again.
        done.Add(id, command.ExpiresAtEpochSeconds);
        done.Prune(Time.UtcNow.ToUnixTimeSeconds(), liveIds());
        Preferences.SetText(DoneKey, done.Serialize());
        Preferences.Save();
        trace($"Push command {id} ('{command.CommandType}') recorded as done on this device; running.");
        if (await BugReportUtility.SendAsync(
            "remote-bug-report", PushCommandRules.RemoteBugReportMessage(command.Payload), commandId: id))
            trace($"Remote bug report for {id} sent.");
        else warn($"Remote bug report for {id} was not sent (see the bug report log above); support can send the command again.");
    }

    /// <summary>Null unless this build can run it.</summary>
    PushCommand? Read(NewsItemDto record)
    {
        try
        {
            var command = PushCommandRules.Parse(record);
            if (command.CanRun) return command;
            if (m_loggedSkips.Add((record.Id, "unknown")))
                trace($"Push command {record.Id} is '{command.CommandType}', which this build can't run — left alone for a "
                    + "later build.");
        }
        catch (FormatException e)
        {
            if (m_loggedSkips.Add((record.Id, "unreadable"))) warn(e.Message);
        }

        return null;
    }

    /// <summary>Null if the command has run, may have run, or has to wait for its account.</summary>
    NewsClaimLedger? DoneSetIfDue(PushCommand command, string? owner)
    {
        var done = NewsClaimLedger.Parse(Preferences.GetText(DoneKey), cause =>
        {
            if (!m_loggedSkips.Add((DoneKey, "unreadable"))) return;
            error(new InvalidDataException(
                $"{DoneKey} could not be read — no push command runs on this device until it is fixed.", cause));
        });
        if (!done.IsReadable || done.Contains(command.ItemId)) return null;
        if (IsSettledFor(owner)) return done;
        if (m_loggedSkips.Add((command.ItemId, "unsettled")))
            trace($"Push command {command.ItemId} deferred: the session is not settled for {owner ?? "no account"} — it comes "
                + "back on the next connect or push.");
        return null;
    }
}

/// <summary>A command from support for this device.</summary>
/// <param name="ItemId">The id of the news record that carries it.</param>
public sealed record PushCommand(string ItemId, string CommandType, string Payload, long ExpiresAtEpochSeconds)
{
    public bool CanRun => PushCommandRules.CanRun(CommandType);
}
