using Core.LiveOps.Traps;
using Core.Texts;
using Core.UI;

namespace Core.LiveOps.TroubleTrap;

/// <summary>
/// The crossing in the menu: its time, or the wait after a fall. It has no locked face, and goes once its window is won.
/// </summary>
public sealed class TroubleTrapEventButton : TrapMenuButton<TroubleTrapEventController>
{
    protected override ScreenSlot Opens => Feature.IsJoined ? Hub.TroubleTrapUI : Hub.TroubleTrapStartPopup;

    protected override long ShownRemainingMs =>
        Feature.LastRunLost && Feature.RejoinCooldownRemainingMs is > 0 and var wait ? wait : Feature.RemainingMs;

    protected override string? Caption => Feature.IsWon && Feature.NeedsResolve ? Loc.Get("common.claim") : null;

    public override void OnCreate()
    {
        base.OnCreate();
        Feature.AttachEventButton(Owner);
    }

    public static bool IsWanted(TroubleTrapEventController trap)
    {
        if (!trap.IsUnlocked) return false;
        bool mayPlayAgain = trap.RejoinCooldownRemainingMs == 0 || trap.LastRunLost;
        return LiveOpsSessionPhase.IsInitial
            ? trap.NeedsResolve || (trap.HasActiveEvent && mayPlayAgain)
            : (trap.HasActiveEvent || trap.NeedsResolve || trap.IsAwaitingLossCooldown) && mayPlayAgain;
    }

    protected override MenuButtonFace ChooseFace() => IsWanted(Feature) ? MenuButtonFace.Active : MenuButtonFace.Hidden;

    protected override void OnTapped()
    {
        if (Feature.NeedsResolve) Feature.RequestResolvePresentation();
        else base.OnTapped();
    }
}
