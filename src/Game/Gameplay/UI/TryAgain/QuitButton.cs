using Engine.UI.Widgets;

namespace Core.Gameplay.UI;

/// <summary>Asks whether the player wants to leave the running level.</summary>
public sealed class QuitButton : Component
{
    /// <summary>Defaults to the button on the same object.</summary>
    [Authored] Button? m_actionButton;

    public override void OnCreate()
    {
        if (m_actionButton == null) m_actionButton = Get<Button>()!;
        m_actionButton.Clicked.Add(static () => UIController.Instance!.AskToQuit());
    }
}
