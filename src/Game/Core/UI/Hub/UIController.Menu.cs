using Core.UI;

namespace Core;

/// <summary>The screens that the menu and the HUD's settings button open.</summary>
public sealed partial class UIController
{
    public ScreenSlot SettingsUI { get; } = new("features/settings/Settings");

    public ScreenSlot GameplaySettingsUI { get; } = new("features/settings/GameplaySettings");

    public bool IsLeaderboardShown => false;

    public void ShowSettingsUI(bool show) => SettingsUI.Show(show);

    public void ShowGameplaySettingsUI(bool show) => GameplaySettingsUI.Show(show);

    /// <summary>Floats a short message over everything.</summary>
    public void ShowWarningText(string text, float extraHoldSeconds = 0) { }
}
