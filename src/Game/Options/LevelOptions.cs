using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;

namespace Core.Options;

/// <summary>The player's level, and the attempt that is running.</summary>
sealed class LevelOptions : DebugOptions
{
    /// <summary>Only the number changes: nothing is won by it.</summary>
    [Option(LevelCategory)]
    public int CurrentLevel
    {
        get => PlayerLevel.Value;
        set => PlayerLevel.Value = value;
    }

    [Option(LevelCategory)]
    public int RemainingMoves
    {
        get => GetVar("Int_RemainingMoves");
        set
        {
            if (value <= RemainingMoves || CurrentAttempt.Id == null) SetVar("Int_RemainingMoves", value);
            else EconomyService.Instance.Grant(
                GameResourceType.Moves, value - RemainingMoves, EconomyTransaction.For("admin_panel", PaymentMethod.Admin));
        }
    }

    [Option(LevelCategory)]
    public string Stage => LevelController.Instance is var level && level != null && level.State != AttemptState.None
        ? $"{level.CurrentStage}/{level.StageCount}"
        : "-";

    [Option(LevelCategory)] public bool AB_LevelRewardMultiplier_Enabled => LevelRewardMultiplierFeature.Enabled;

    [Option(LevelCategory)] public string? LevelCollection => LevelCollectionService.Collection;

    [Option(LevelCategory)] public void Prev_Collection() => CycleCollection(-1);

    [Option(LevelCategory)] public void Next_Collection() => CycleCollection(1);

    [Option(LevelCategory)]
    public int Background_Index
    {
        get => GameplayBackgroundLoaderService.DebugBackgroundIndex;
        set
        {
            GameplayBackgroundLoaderService.DebugBackgroundIndex = value;
            if (GameplayBackgroundController.Instance != null) GameplayBackgroundController.Instance.Reapply();
        }
    }

    [Option(LevelCategory)]
    public void Win_Level() => InLevel(static level =>
    {
        level.DebugForceSuccess();
        if (level.State != AttemptState.Won) Warn($"The level can't be won now: its state is {level.State}.");
    });

    [Option(LevelCategory)] public void Fail_Level() => InLevel(static level => level.DebugForceFail());

    [Option(LevelCategory)] public void Restart_Level() => InLevel(static level => level.DebugRestartLevel());

    static void InLevel(Action<LevelController> action)
    {
        if (LevelController.Instance != null) action(LevelController.Instance);
        else Warn("No level is open. Play one first.");
    }

    static void CycleCollection(int direction)
    {
        var included = LevelCollectionService.IncludedCollections.ToList();
        if (included.Count == 0)
        {
            Warn("No included collections to switch among.");
            return;
        }

        int position = Math.Max(included.IndexOf(LevelCollectionService.Collection ?? ""), 0);
        LevelCollectionService.Collection = included[(position + direction + included.Count) % included.Count];
        Report($"LevelCollection -> {LevelCollectionService.Collection} (applies on next level load)");
    }
}
