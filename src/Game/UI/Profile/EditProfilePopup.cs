using DorvoBrumo.Backend;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>Lets the player pick an avatar and a frame. Each choice is saved at once.</summary>
public sealed class EditProfilePopup : ProfileViewPopup
{
    [Authored] Toggle m_avatarsButton = null!;
    [Authored] Toggle m_framesButton = null!;

    /// <summary>Holds a <see cref="ProfileChoice"/> for each avatar, in their order.</summary>
    [Authored] SceneObject m_avatarsPanel = null!;

    /// <summary>Holds a <see cref="ProfileChoice"/> for each frame, in their order.</summary>
    [Authored] SceneObject m_framesPanel = null!;

    List<ProfileChoice> m_iconChoices = [];
    List<ProfileChoice> m_frameChoices = [];

    public override void OnCreate()
    {
        m_iconChoices = m_avatarsPanel.GetAllBelow<ProfileChoice>(includeInactive: true);
        m_frameChoices = m_framesPanel.GetAllBelow<ProfileChoice>(includeInactive: true);
    }

    /// <summary>Every choice previews the player's own picture with that one thing changed.</summary>
    public override void RefreshProfileIconAndFrame()
    {
        base.RefreshProfileIconAndFrame();
        int icon = AssetResourceManager.ValidIcon(PlayerProfile.Icon), frame = AssetResourceManager.ValidFrame(PlayerProfile.Frame);
        for (int i = 0; i < m_iconChoices.Count; i++) m_iconChoices[i].Show(i, frame, isChosen: i == icon);
        for (int i = 0; i < m_frameChoices.Count; i++) m_frameChoices[i].Show(icon, i, isChosen: i == frame);
    }

    [Callable]
    public void ShowAvatars() => ShowTab(frames: false);

    [Callable]
    public void ShowFrames() => ShowTab(frames: true);

    [Callable]
    public void SetProfileIcon(int index)
    {
        PlayerProfile.Icon = index;
        PushProfileToBackend();
    }

    [Callable]
    public void SetProfileFrame(int index)
    {
        PlayerProfile.Frame = index;
        PushProfileToBackend();
    }

    [Callable]
    void ChangeName() => UIController.Instance!.NameChangeUI.Show();

    void ShowTab(bool frames)
    {
        (frames ? m_framesButton : m_avatarsButton).SetWithoutNotify(true);
        m_avatarsPanel.SetActive(!frames);
        m_framesPanel.SetActive(frames);
    }

    /// <summary>Fire and forget: the profile is sent again at the next connection.</summary>
    static void PushProfileToBackend()
    {
        var backend = BackendService.Instance;
        backend.Fire(backend.Profile.PushProfileAsync(null, PlayerProfile.Icon, PlayerProfile.Frame));
    }
}
