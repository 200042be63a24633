using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;

namespace Core.Boosters;

/// <summary>Knows which booster is armed or running. There are no boosters yet, so nothing ever is.</summary>
public sealed class BoosterManager : Component
{
    public static BoosterManager? Instance => null;

    /// <summary>Fires in place of the next shot.</summary>
    public Booster? Armed => null;

    public bool EffectActive => LevelController.Instance != null && LevelController.Instance.InfiniteMovesActive;

    public bool SequenceRunning => false;

    public bool SequenceArmed => false;

    public void Disarm() { }

    public bool TryFireArmed(BallController cannon, Vector3 target) => false;

    public void ResetFreeUses() { }

    public void PrewarmFor(int level) { }

    public bool ShouldWarmUp(int level, int attempt) => false;

    public Promise WarmUpAsync(Camera? camera, Scene? scene) => Promise.Resolved();

    public Promise RunPreLevelAsync(BallController? cannon, Func<bool> isLevelOpen) => Promise.Resolved();

    public IReadOnlyList<Booster> UnlimitedPreLevelBoosters(int level) => [];

    public void SettlePendingUse() { }

    public int ActivatedCount(int booster) => 0;

    public int UsedCount(int booster) => 0;

    public int UsedUnlimitedCount(int booster) => 0;

    public void ResetAnalyticsCounters() { }
}
