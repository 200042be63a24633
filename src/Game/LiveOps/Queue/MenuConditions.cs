using Core.UI;
using Engine.Drawing;
using static Core.LiveOps.SequenceExecutionCondition;

namespace Core.LiveOps;

/// <summary>Looks at the screen for what holds flows back.</summary>
static class MenuConditions
{
    const string GameplayLayer = "GameplayScene";

    /// <summary>The first of the conditions that holds a flow back now. Checked in every frame while something waits.</summary>
    /// <param name="isBlocked">Somebody holds the queue.</param>
    public static SequenceExecutionCondition FindFirst(SequenceExecutionCondition conditions, bool isBlocked)
    {
        var hub = UIController.Instance;
        var (coins, tutorial) = (RewardCoinCollector.Instance, TutorialController.Instance);
        if (Has(StackNotEmpty) && hub != null && hub.IsAnyBlockingUIShown) return StackNotEmpty;
        if (Has(Blocked) && isBlocked) return Blocked;
        if (Has(LevelSceneActive) && hub != null && hub.GameplayUI.IsActive) return LevelSceneActive;
        if (Has(MainSceneDisabled) && (hub == null || !hub.MainUI.IsActive)) return MainSceneDisabled;
        if (Has(LeaderboardOpen) && hub != null && hub.LeaderboardUI.IsShown) return LeaderboardOpen;
        if (Has(RewardAnimationPlaying) && coins != null && coins.IsPlaying) return RewardAnimationPlaying;
        if (Has(TutorialPlaying) && tutorial != null && tutorial.isTutorialActive) return TutorialPlaying;
        return IsLevelSeen() ? GameplayCameraActive : Allowed;

        bool Has(SequenceExecutionCondition condition) => (conditions & condition) != 0;
    }

    /// <summary>What a condition that holds now means, in words for testers.</summary>
    public static string Describe(SequenceExecutionCondition condition) => condition switch
    {
        Blocked => "a loading screen, a sign-in or a forced update holds the queue",
        LevelSceneActive => "the level's display is on",
        MainSceneDisabled => "the menu is hidden",
        LeaderboardOpen => "the ranking is open",
        StackNotEmpty => $"{string.Join(", ", UIController.Instance!.BlockingScreens)} is open",
        RewardAnimationPlaying => "coins are flying to their counter",
        TutorialPlaying => "the first levels' tutorial is running",
        GameplayCameraActive => "a level is on the screen",
        _ => $"{condition}",
    };

    /// <summary>Only running cameras count: after a win the level's scene is still loaded, but switched off.</summary>
    static bool IsLevelSeen()
    {
        int layer = Layers.Find(GameplayLayer);
        foreach (var camera in Camera.All)
        {
            if (camera.Owner.Layer == layer) return true;
        }

        return false;
    }
}
