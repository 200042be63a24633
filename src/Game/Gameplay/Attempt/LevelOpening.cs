using Core.Boosters;
using Core.Events;
using Core.Stats;
using Core.UI;
using Foundation.Audio;

namespace Core.Gameplay;

/// <summary>What is set up around a level that has just been built, before the player may shoot.</summary>
sealed class LevelOpening(LevelController controller, LevelStages stages, LevelCamera view)
{
    public static void Announce(int level)
    {
        LevelListeners.Tell(listener => listener.OnLevelStarted(level));
        RemoteLevels.OnLevelStarted(level);
        Service.EventManager.SendEvent(new LevelStartedEvent());
    }

    /// <summary>Sets up the arena, the stages and the camera.</summary>
    public void SetUpSurroundings(Level level)
    {
        var background = GameplayBackgroundController.Instance;
        if (background != null) background.Apply(level.ArenaDifficulty, level.BackgroundIndex);
        MusicService.Instance.PlayAsync(ArenaSound.Music).Forget();
        if (CannonVariants.Instance != null) CannonVariants.Instance.ApplyFloor(level.ArenaDifficulty);
        if (UIController.Instance != null) UIController.Instance.RefreshGameplayDifficulty();
        stages.BeginStages(level);
        view.ResolveGameplayCamera();
        stages.SetUpStageTrain(level);
        view.Tilt(level, hasBoosters: controller.Level > 1);
        view.Show(level.StageRoot(0));
    }

    /// <summary>Behind the loading screen nobody sees the boosters being prepared.</summary>
    public async Promise WarmUpBoosters(int level)
    {
        var boosters = BoosterManager.Instance;
        if (boosters == null) return;
        boosters.PrewarmFor(controller.Level);
        int attempt = StatsService.Instance.AttemptNumber;
        string line = $"[BoosterWarmup] Level {level} attempt {attempt}: ";
        if (!LoadingScreen.IsVisible) Log.Message("[LevelController] " + line + "skipped, no loading cover to hide behind.");
        else if (!boosters.ShouldWarmUp(level, attempt))
            Log.Message("[LevelController] " + line + "skipped by the gate (early level or not the first attempt).");
        else
        {
            Log.Message("[LevelController] " + line + "warming every booster asset up behind the loading cover.");
            using (LoadingScreen.Hold()) await boosters.WarmUpAsync(controller.GameplayCamera, controller.Owner.Scene);
        }
    }
}
