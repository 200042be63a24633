using Core.UI;

namespace Core.LiveOps;

/// <summary>The success popup, and what its Continue leads to.</summary>
public sealed class WellDoneSequence : ArmedSequence
{
    public static WellDoneSequence Instance { get; } = new();

    public override string Name => "well_done_screen";

    public override IReadOnlyList<ScreenSlot> Opens =>
        [UIController.Instance!.LevelSuccessLogoUI, UIController.Instance.LevelSuccessUI];

    protected override Promise RunAsync() =>
        UIController.Instance != null ? UIController.Instance.RunWellDoneFlowAsync() : Promise.Resolved();
}
