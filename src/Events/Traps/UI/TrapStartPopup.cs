using Core.Texts;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.Traps;

/// <summary>Invites to a run; after a fall, it counts down to the next try.</summary>
public abstract class TrapStartPopup<T, TState> : LiveOpsPopup<T>
    where T : TrapEventController<T, TState>
    where TState : RoundState, new()
{
    [Authored] SceneObject m_regularLayout = null!, m_cooldownLayout = null!;
    [Authored] CountdownView m_cooldownCountdown = null!;
    [Authored] Text m_infoText = null!;
    [Authored] Button m_playButton = null!;

    protected sealed override bool IsInvitation => true;

    /// <summary>The wait after a fall.</summary>
    protected abstract long CooldownRemainingMs { get; }

    /// <summary>The text for a player whose last run ended with its time; "m" are the wins that it had.</summary>
    protected abstract string AgainKey { get; }

    bool IsCoolingDown => CooldownRemainingMs > 0;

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
        Join();
    }

    [Callable]
    public void OnExitClicked()
    {
        Feature.NotifyStartPopupCloseClicked();
        Feature.SuppressStartPopup();
        Close();
    }

    /// <summary>Joins the run, and shows how its lobby gathers.</summary>
    protected abstract void Join();

    protected override void Refresh()
    {
        m_regularLayout.SetActive(!IsCoolingDown);
        m_cooldownLayout.SetActive(IsCoolingDown);
        m_cooldownCountdown.ShowRemaining(CooldownRemainingMs);
        m_infoText.Value = Loc.Get(
            LastResult > 0 ? AgainKey : TrapTexts.InfoKey, ("n", Feature.RequiredWins), ("m", LastResult ?? 0));
        m_playButton.Interactable = Feature.CanJoin;
        if (Feature.CanJoin) Feature.AcknowledgeStart();
        Feature.WarmUpScript();
    }
}
