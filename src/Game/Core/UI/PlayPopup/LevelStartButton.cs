using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>The menu's button that opens the <see cref="PlayPopup"/>.</summary>
public sealed class LevelStartButton : Component
{
    /// <summary>Defaults to the button on the same object.</summary>
    [Authored] Button? m_button;

    public override void OnCreate()
    {
        if (m_button == null) m_button = Get<Button>();
        if (m_button != null) m_button.Clicked.Add(OpenPlayPopup);
    }

    static void OpenPlayPopup()
    {
        if (UIController.Instance != null) UIController.Instance.ShowPlayPopup(true, isFromLevel: false);
    }
}
