using Engine.UI;

namespace Core.UI;

/// <summary>A popup that shows the player's name and picture, and follows them while it is open.</summary>
public abstract class ProfileViewPopup : Popup
{
    [Authored] Text m_usernameText = null!;
    [Authored] AvatarView m_avatar = null!;

    public void RefreshUsername() => m_usernameText.Value = GuestName.Or(PlayerProfile.Name);

    public virtual void RefreshProfileIconAndFrame() => m_avatar.ShowPlayer();

    protected override void OnOpen()
    {
        Config.AddListener<string>(PlayerProfile.NameKey, OnNameChanged, invokeImmediately: false);
        PlayerProfile.AddPictureListener(OnPictureChanged);
        RefreshUsername();
        RefreshProfileIconAndFrame();
    }

    protected override void OnClosed()
    {
        Config.RemoveListener<string>(PlayerProfile.NameKey, OnNameChanged);
        PlayerProfile.RemovePictureListener(OnPictureChanged);
    }

    void OnNameChanged(string? previous, string? current) => RefreshUsername();

    void OnPictureChanged(int previous, int current) => RefreshProfileIconAndFrame();
}
