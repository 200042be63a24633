namespace Core.UI;

/// <summary>An avatar or a frame that the player can pick.</summary>
public sealed class ProfileChoice : Component
{
    [Authored] AvatarView m_preview = null!;
    [Authored] SceneObject m_marker = null!;

    public void Show(int icon, int frame, bool isChosen)
    {
        m_preview.Show(icon, frame);
        m_marker.SetActive(isChosen);
    }
}
