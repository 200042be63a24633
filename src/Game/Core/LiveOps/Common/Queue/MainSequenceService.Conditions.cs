using Core.UI;
using Engine.Drawing;
using Foundation.Sequences;
using static Core.LiveOps.SequenceExecutionCondition;

namespace Core.LiveOps;

/// <summary>Whether a request may run now. Checked in every frame while something waits.</summary>
public sealed partial class MainSequenceService
{
    const string GameplayLayer = "GameplayScene";

    /// <summary>The first of the conditions that holds a flow back now.</summary>
    public SequenceExecutionCondition CheckSequenceExecutionConditions(SequenceExecutionCondition conditions)
    {
        var hub = UIController.Instance;
        var (coins, tutorial) = (RewardCoinCollector.Instance, TutorialController.Instance);
        if (Has(StackNotEmpty) && hub != null && hub.IsAnyBlockingUIShown) return StackNotEmpty;
        if (Has(Blocked) && m_executionBlocker.IsBlocked) return Blocked;
        if (Has(LevelSceneActive) && hub != null && hub.GameplayUI.IsActive) return LevelSceneActive;
        if (Has(MainSceneDisabled) && (hub == null || !hub.MainUI.IsActive)) return MainSceneDisabled;
        if (Has(LeaderboardOpen) && hub != null && hub.LeaderboardUI.IsShown) return LeaderboardOpen;
        if (Has(RewardAnimationPlaying) && coins != null && coins.IsPlaying) return RewardAnimationPlaying;
        if (Has(TutorialPlaying) && tutorial != null && tutorial.isTutorialActive) return TutorialPlaying;
        return IsLevelSeen() ? GameplayCameraActive : Allowed;

        bool Has(SequenceExecutionCondition condition) => (conditions & condition) != 0;
    }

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

    bool CanRun(SequenceRequest request) =>
        CheckSequenceExecutionConditions(request.Conditions) == Allowed && MayExecute(request);

    bool MayExecute(SequenceRequest request) => request.BypassCanExecute || SafeCanExecuteSequence(request.Sequence);

    bool SafeCanExecuteSequence(ISequence sequence)
    {
        try { return sequence.CanExecuteSequence(); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return false;
        }
    }
}
