using Core.UI;

namespace Core;

/// <summary>The hub of all screens. There is no menu yet: a level is opened alone.</summary>
public sealed class UIController : Component
{
    public static UIController? Instance => null;

    public WinStreakAnimator? WinStreakAnimator => null;

    /// <summary>Something covers the level.</summary>
    public bool IsAnyBlockingUIShown => false;

    public SceneObject? FullScreenProgress => null;

    public void ShowWarningText(string text) { }

    public void ShowSuccessLogo() { }

    /// <summary>The offer of more moves.</summary>
    public void ShowAddMoves(bool show) { }

    public void ShowFailPopup(bool show) { }

    /// <param name="onShown">Called when the menu is there.</param>
    public void ReturnToMainMenu(Action? onShown = null) { }

    public void RefreshGameplayDifficulty() { }
}
