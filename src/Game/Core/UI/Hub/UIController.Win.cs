using Core.UI;
using Foundation.Audio;

namespace Core;

/// <summary>The screens of a level that goes well.</summary>
public sealed partial class UIController
{
    [Authored] SfxAsset? m_winSfx;

    public ScreenSlot LevelSuccessLogoUI { get; } = new("features/level-success/LevelSuccessLogo");

    public ScreenSlot LevelSuccessUI { get; } = new("features/level-success/LevelSuccess");

    public WinStreakAnimator? WinStreakAnimator => GameplayUI.GetBelow<WinStreakAnimator>(includeInactive: true);

    public void ShowSuccessLogo()
    {
        QuitPopup.Hide();
        LevelSuccessLogoUI.Show();
        if (m_winSfx != null) SfxPlayer.Instance.PlaySfx(m_winSfx, 1);
    }

    /// <summary>The HUD takes the colours of the level's difficulty.</summary>
    public void RefreshGameplayDifficulty() { }
}
