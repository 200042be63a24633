using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.Journey;

/// <summary>Opens the journey, and shows how many rungs wait. It sits on a parent of the button, which it hides.</summary>
public sealed class JourneyMenuButton : JourneyEntry
{
    [Authored] Button m_button = null!;
    [Authored] SceneObject m_badgeRoot = null!;
    [Authored] Text? m_badgeText;
    [Authored] bool m_hideUntilUnlocked = true;

    public override void OnCreate() => m_button.Clicked.Add(OnClicked);

    public override void Refresh()
    {
        if (m_hideUntilUnlocked) m_button.Owner.SetActive(JourneyService.IsAvailable);
        int count = ClaimableCount;
        m_badgeRoot.SetActive(count > 0);
        if (m_badgeText != null) m_badgeText.Value = $"{count}";
    }

    static void OnClicked()
    {
        if (UIController.Instance != null) UIController.Instance.JourneyUI.Show();
    }
}
