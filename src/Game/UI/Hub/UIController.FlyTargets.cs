using Core.UI;

namespace Core;

/// <summary>Where rewards fly to, and how.</summary>
public sealed partial class UIController
{
    [Authored] SceneObject? m_playButtonTarget;

    SceneObject? m_livesTargetCache;

    [Authored] public RewardFlyConfig? BoosterFlyConfig { get; private set; }

    [Authored] public RewardFlyConfig? LivesFlyConfig { get; private set; }

    /// <summary>The menu is shown, and no popup hides its counters.</summary>
    public bool AreMenuFlyTargetsVisible =>
        MainUI.IsActive && !PlayPopup.IsShown && !AddLivesUI.IsShown && !AddMovesUI.IsShown && !PurchaseBoosterUI.IsShown;

    /// <summary>The menu's Play button, visible or not.</summary>
    public SceneObject? PlayButton => m_playButtonTarget;

    /// <summary>The target for boosters; null while it isn't visible.</summary>
    public SceneObject? PlayButtonTarget => AreMenuFlyTargetsVisible ? m_playButtonTarget : null;

    /// <summary>Null while it can't be seen.</summary>
    public SceneObject? LivesTarget
    {
        get
        {
            if (!AreMenuFlyTargetsVisible) return null;
            if (m_livesTargetCache != null) return m_livesTargetCache;
            var button = MainUI.GetBelow<LivesViewButton>(includeInactive: true);
            return m_livesTargetCache = button != null ? button.FlyTarget.Owner : null;
        }
    }
}
