using Core.Gameplay;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>The two ends of the menu's top bar: the player's picture and the settings button.</summary>
public sealed class MainMenuView : Component
{
    [Authored] AvatarView m_avatar = null!;
    [Authored] Button m_profileButton = null!;
    [Authored] Button m_settingsButton = null!;

    public override void OnCreate()
    {
        m_profileButton.Clicked.Add(static () => UIController.Instance!.ProfileUI.Show());
        m_settingsButton.Clicked.Add(OnSettingsButtonClicked);
    }

    public override void OnEnable()
    {
        RefreshProfileIconAndFrame();
        PlayerProfile.AddPictureListener(OnProfileKeyChanged);
    }

    public override void OnDisable() => PlayerProfile.RemovePictureListener(OnProfileKeyChanged);

    public void RefreshProfileIconAndFrame() => m_avatar.ShowPlayer();

    void OnProfileKeyChanged(int previous, int current) => RefreshProfileIconAndFrame();

    static void OnSettingsButtonClicked()
    {
        var hub = UIController.Instance!;
        hub.ShowShopUI(false);
        hub.LeaderboardUI.Close();
        hub.SettingsUI.Show();
    }
}
