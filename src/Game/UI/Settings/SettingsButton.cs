/*
 * Enables its button only while the moves variable is above zero. OnStart subscribes and applies
 * the current value at once, later changes arrive through OnEventReceived, and OnDestroy ends the
 * subscription.
 */
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>Opens the settings during a level, as long as there are balls left.</summary>
public sealed class SettingsButton : Component, IEventHandler<ChangeEvent<int>>
{
    [Authored] Button m_actionButton = null!;
    [Authored] IntVariable m_remainingMovesVariable = null!;

    public override void OnCreate() => m_actionButton.Clicked.Add(static () => UIController.Instance!.GameplaySettingsUI.Show());

    public override void OnStart() => m_remainingMovesVariable.AddValueChangedListener(this, invokeImmediately: true);

    public override void OnDestroy() => m_remainingMovesVariable.RemoveValueChangedListener(this);

    /// <summary>
    /// Reads the variable, not the event: 1 enables, 0 disables.
    /// </summary>
    public void OnEventReceived(ref ChangeEvent<int> evt) => m_actionButton.Interactable = m_remainingMovesVariable.Value > 0;
}
