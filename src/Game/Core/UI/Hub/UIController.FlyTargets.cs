namespace Core;

/// <summary>Where rewards fly to.</summary>
public sealed partial class UIController
{
    /// <summary>The menu's Play button.</summary>
    [Authored] SceneObject? m_playButtonTarget;

    [Authored] SceneObject? m_livesTarget;

    /// <summary>The menu is there, and none of the popups that hide its counters.</summary>
    public bool AreMenuFlyTargetsVisible =>
        MainUI.IsActive && !PlayPopup.IsShown && !AddLivesUI.IsShown && !AddMovesUI.IsShown && !PurchaseBoosterUI.IsShown;

    /// <summary>For boosters; none while it can't be seen.</summary>
    public SceneObject? PlayButtonTarget => AreMenuFlyTargetsVisible ? m_playButtonTarget : null;

    /// <summary>None while it can't be seen.</summary>
    public SceneObject? LivesTarget => AreMenuFlyTargetsVisible ? m_livesTarget : null;
}
