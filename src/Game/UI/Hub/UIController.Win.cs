using Core.Gameplay.UI;
using Core.UI;
using Foundation.Audio;

namespace Core;

/// <summary>The screens of a level that goes well.</summary>
public sealed partial class UIController
{
    [Authored] SfxAsset? m_winSfx;

    public ScreenSlot LevelSuccessLogoUI { get; } = new("features/level-success/LevelSuccessLogo");

    public ScreenSlot LevelSuccessUI { get; } = new("features/level-success/LevelSuccess");

    public ScreenSlot IntroductionUI { get; } = new("features/introductions/Introduction");

    public ScreenSlot WarningUI { get; } = new("features/hud/Warning", ScreenLayer.Overlays) { Blocks = false };

    public WarningTextPlayer? WarningTextPlayer => WarningUI.Show() ? WarningUI.Get<WarningTextPlayer>() : null;

    public void ShowSuccessLogo()
    {
        CloseLevelPopups();
        LevelSuccessLogoUI.Show();
        if (m_winSfx != null) SfxPlayer.Instance.PlaySfx(m_winSfx, 1);
    }

    /// <summary>Whatever the player has opened over the level goes with it. What a purchase has brought lies above and stays.</summary>
    void CloseLevelPopups()
    {
        ShowShopUI(false);
        foreach (var screen in LayerRoot(ScreenLayer.Popups).Children.ToArray())
        {
            if (screen.TryGet(out Popup? popup)) popup.Close();
            else screen.SetActive(false);
        }
    }

    /// <summary>The HUD takes the colours of the level's difficulty, and shows the boosters that are unlocked on it.</summary>
    public void RefreshGameplayDifficulty()
    {
        if (GameplayUI.TryGet(out LevelDifficultyUpdater? updater)) updater.Refresh();
        if (GameplayUI.TryGet(out GameplayView? view)) view.Refresh();
    }
}
