using Core.LiveOps.Traps;
using Core.Texts;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The invitation, with the time left to join; after a fall, the wait for the next try.</summary>
public sealed class TroubleTrapStartPopup : LiveOpsPopup<TroubleTrapEventController>
{
    [Authored] SceneObject m_regularLayout = null!, m_cooldownLayout = null!;
    [Authored] CountdownView m_cooldownCountdown = null!;
    [Authored] Text m_infoText = null!, m_potText = null!;
    [Authored] Button m_playButton = null!;

    protected override bool IsInvitation => true;

    protected override long ShownRemainingMs => Feature.RemainingMs - Feature.Config.JoinCutoffMs;

    static bool IsCoolingDown => Feature.RejoinCooldownRemainingMs > 0;

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (!IsClosing && (m_cooldownLayout.ActiveSelf != IsCoolingDown || m_playButton.Interactable != Feature.CanJoin)) Refresh();
    }

    [Callable]
    public void OnPlayClicked()
    {
        if (!Feature.CanJoin) return;
        Feature.NotifyStartPopupJoinClicked();
        Close();
        Feature.Join();
        Hub.TroubleTrapStartAnimationPopup.Show();
    }

    [Callable]
    public void OnExitClicked()
    {
        Feature.NotifyStartPopupCloseClicked();
        Feature.SuppressStartPopup();
        Close();
    }

    protected override void Refresh()
    {
        m_regularLayout.SetActive(!IsCoolingDown);
        m_cooldownLayout.SetActive(IsCoolingDown);
        m_cooldownCountdown.ShowRemaining(Feature.RejoinCooldownRemainingMs);
        m_infoText.Value = Loc.Get(
            LastResult > 0 ? "trouble_trap.again" : TrapTexts.InfoKey, ("n", Feature.RequiredWins), ("m", LastResult ?? 0));
        m_potText.Value = NumberFormat.Grouped(Feature.GrandPrizeAmount);
        m_playButton.Interactable = Feature.CanJoin;
        if (!Feature.CanJoin) return;
        Feature.AcknowledgeStart();
        Feature.WarmUpScript();
    }
}
