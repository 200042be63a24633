using Engine.UI;

namespace Core.UI;

/// <summary>The picture of a player or a bot: an avatar on its colour, in a frame.</summary>
public sealed class AvatarView : Component
{
    [Authored] Image m_profileIcon = null!;
    [Authored] Image m_profileFrame = null!;
    [Authored] Image m_profileBG = null!;

    public void ShowPlayer() => Show(PlayerProfile.Icon, PlayerProfile.Frame);

    public void Show(int icon, int frame)
    {
        var pictures = AssetResourceManager.Instance;
        if (pictures == null) return;
        m_profileIcon.Sprite = pictures.GetProfileIcon(icon);
        m_profileFrame.Sprite = pictures.GetProfileFrame(frame);
        m_profileBG.Color = pictures.GetProfileBGColor(icon);
    }

    /// <summary>For other players, whose indexes can be anything: they wrap around, so that not all look alike.</summary>
    public void ShowWrapped(int icon, int frame)
    {
        var pictures = AssetResourceManager.Instance;
        if (pictures != null) Show(Wrap(icon, pictures.ProfileIconCount), Wrap(frame, pictures.ProfileFrameCount));
    }

    public static int Wrap(int index, int count) => count > 0 ? Math.Abs(index % count) : 0;
}
