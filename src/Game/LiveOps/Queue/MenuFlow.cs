using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>
/// A file in a feature's folder "flows": when one of its flows is offered to the menu's queue, how urgent it is and what holds
/// it back. It names the flow's class under Runs; a flow that belongs to an object is attached with <see cref="Graft"/>.
/// </summary>
public sealed class MenuFlow : Sequence, ISequence
{
    public MenuFlow() => HeldBackBy = SequenceExecutionCondition.QuietMenu;

    /// <summary>That of the flow, for the log and the options panel: the files of many features are named alike.</summary>
    public string FullName => Attached?.Name ?? Name;

    string ISequence.Name => FullName;

    [Authored]
    public SequenceExecutionCondition HeldBackBy
    {
        get => (SequenceExecutionCondition)GetConditions();
        set => SetConditions((int)value);
    }

    /// <summary>Unless the file says otherwise, on every return from a level and when the play popup was closed.</summary>
    [Authored]
    public List<HandledEventKind> OfferedAt { get; set; } =
    [
        HandledEventKind.ReturnFromLevel, HandledEventKind.ReturnFromLevelCleanup, HandledEventKind.ReturnFromLevelBypass,
        HandledEventKind.PreLevelPopupExitButtonClicked,
    ];

    /// <summary>The flows that its file names.</summary>
    [Authored] public List<BlockSequence> Runs { get; private set; } = [];

    /// <summary>The flow that it offers; null until one is attached.</summary>
    public BlockSequence? Attached => Children.OfType<BlockSequence>().FirstOrDefault();

    /// <summary>Null for a flow that isn't tried when the game is opened.</summary>
    [Authored] public InitialShowStage? AtLaunch { get; set; }

    public override void OnLoaded() => Runs.ForEach(AddChildRuntime);

    /// <summary>Replaces the attached flow. Null keeps the old one.</summary>
    public void Graft(ISequence? flow)
    {
        if (flow == null) return;
        ClearRuntimeChildren();
        AddChildRuntime(flow);
    }
}
