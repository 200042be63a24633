using Core.LiveOps.Traps;
using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The invitation, with the time left to join; after a fall, the wait for the next try.</summary>
public sealed class TroubleTrapStartPopup : TrapStartPopup<TroubleTrapEventController, TroubleTrapState>
{
    [Authored] Text m_potText = null!;

    protected override long ShownRemainingMs => Feature.RemainingMs - Feature.Config.JoinCutoffMs;

    protected override long CooldownRemainingMs => Feature.RejoinCooldownRemainingMs;

    protected override string AgainKey => "trouble_trap.again";

    protected override void Join()
    {
        Feature.Join();
        Hub.TroubleTrapStartAnimationPopup.Show();
    }

    protected override void Refresh()
    {
        m_potText.Value = NumberFormat.Grouped(Feature.GrandPrizeAmount);
        base.Refresh();
    }
}
