using Core.LiveOps;

namespace Core.Options;

/// <summary>The queue of the menu's flows.</summary>
sealed class SequenceOptions : DebugOptions
{
    const string SequenceCategory = "Sequence";

    static MainSequenceService MenuQueue => MainSequenceService.Instance;

    [Option(SequenceCategory, "Phase")]
    public string Main_Sequence_Phase => $"{MenuQueue.Phase}";

    [Option(SequenceCategory, "Flows")]
    public string Main_Sequence_Flows =>
        $"running: {MenuQueue.ExecutingSequence?.Name ?? "none"}; "
        + $"queued: {string.Join(", ", MenuQueue.QueuedSequences.Select(flow => flow.Name))}";

    [Option(SequenceCategory, "Advance Phase")]
    public void Main_Sequence_Advance_Phase() => MenuQueue.AdvancePhase();

    [Option(SequenceCategory, "Run Menu Loop Now")]
    public void Main_Sequence_Run_Menu_Loop() => MenuQueue.EnqueueReturnFromLevel();

    [Option(SequenceCategory, "Menu Loop")]
    public string Main_Sequence_Menu_Loop =>
        $"return #{MenuQueue.MenuLoopReturns}: {MenuQueue.MenuLoopShows}/{MenuQueue.MaxMenuLoopShows} executed"
        + $"{(MenuQueue.IsMenuLoopCapReached ? ", cap reached" : "")}, {MenuQueue.MenuLoopPendingCount} loop request(s) queued";

    [Option(SequenceCategory, "Menu Loop Cap Override")]
    public int Main_Sequence_Menu_Loop_Cap
    {
        get => MenuQueue.MaxMenuLoopShows;
        set => MenuQueue.SetMenuLoopCapOverride(value);
    }

    [Option(SequenceCategory, "Initial Shows")]
    public string Main_Sequence_Initial_Shows =>
        $"results {MenuQueue.InitialResultShows}/{MenuQueue.InitialResultCount}, "
        + $"starts {MenuQueue.InitialStartShows}/{MenuQueue.InitialStartCount}"
        + (MenuQueue.IsRunningInitialShows ? " (running)" : "");

    [Option(SequenceCategory, "Run Initial Shows Now")]
    public void Main_Sequence_Run_Initial_Shows() => MenuQueue.RunInitialShows();

    /// <summary>For each flow, what keeps it shut.</summary>
    [Option("Why Not")]
    static IEnumerable<OptionRow> WhyNotRows() =>
        from flow in MenuQueue.Flows
        let name = flow.FullName
        orderby name
        select OptionRow.Value($"Why_Not_{name}", name, () => MenuQueue.WhyNot(flow));
}
