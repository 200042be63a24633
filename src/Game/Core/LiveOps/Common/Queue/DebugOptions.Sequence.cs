using Core.LiveOps;

namespace Core.Options;

/// <summary>The queue of the menu's flows.</summary>
public sealed partial class DebugOptions
{
    const string SequenceCategory = "Sequence";

    [Option(SequenceCategory, "Phase")]
    public string Main_Sequence_Phase => DescribeQueue(static queue => $"{queue.Phase}");

    [Option(SequenceCategory, "Flows")]
    public string Main_Sequence_Flows => DescribeQueue(static queue =>
        $"running: {queue.ExecutingSequence?.Name ?? "none"}; "
        + $"queued: {string.Join(", ", queue.QueuedSequences.Select(flow => flow.Name))}");

    [Option(SequenceCategory, "Advance Phase")]
    public void Main_Sequence_Advance_Phase() => DriveQueue(static queue => queue.AdvancePhase());

    [Option(SequenceCategory, "Run Menu Loop Now")]
    public void Main_Sequence_Run_Menu_Loop() => DriveQueue(static queue => queue.EnqueueReturnFromLevel());

    [Option(SequenceCategory, "Menu Loop")]
    public string Main_Sequence_Menu_Loop => DescribeQueue(static queue =>
        $"return #{queue.MenuLoopReturns}: {queue.MenuLoopShows}/{queue.MaxMenuLoopShows} executed"
        + $"{(queue.IsMenuLoopCapReached ? ", cap reached" : "")}, {queue.MenuLoopPendingCount} loop request(s) queued");

    [Option(SequenceCategory, "Menu Loop Cap Override")]
    public int Main_Sequence_Menu_Loop_Cap
    {
        get => MainSequenceService.HasInstance ? MainSequenceService.Instance.MaxMenuLoopShows : 0;
        set => DriveQueue(queue => queue.SetMenuLoopCapOverride(value));
    }

    [Option(SequenceCategory, "Initial Shows")]
    public string Main_Sequence_Initial_Shows => DescribeQueue(static queue =>
        $"results {queue.InitialResultShows}/{queue.InitialResultCount}, starts {queue.InitialStartShows}/{queue.InitialStartCount}"
        + (queue.IsRunningInitialShows ? " (running)" : ""));

    [Option(SequenceCategory, "Run Initial Shows Now")]
    public void Main_Sequence_Run_Initial_Shows() => DriveQueue(static queue => queue.RunInitialShows());

    /// <summary>For each flow, what keeps it shut.</summary>
    [Option("Why Not")]
    static IEnumerable<OptionRow> WhyNotRows() =>
        from flow in MainSequenceService.HasInstance ? MainSequenceService.Instance.Flows : []
        let name = flow.Attached?.Name ?? flow.Name
        orderby name
        select OptionRow.Value($"Why_Not_{name}", name, () => DescribeQueue(queue => queue.WhyNot(flow)));

    static string DescribeQueue(Func<MainSequenceService, string> describe) =>
        MainSequenceService.HasInstance ? describe(MainSequenceService.Instance) : "n/a";

    static void DriveQueue(Action<MainSequenceService> drive)
    {
        if (MainSequenceService.HasInstance) drive(MainSequenceService.Instance);
    }
}
