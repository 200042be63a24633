using Core.LiveOps;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.RoadRunner;
using Core.LiveOps.TowerTrap;
using Core.Stats;
using Engine.Loop;

namespace Game.Tests.Gameplay.Attempts;

public sealed class KilledWinTests : AttemptTest
{
    static IntVariable Level => Variable.Get<IntVariable>("Int_CurrentLevel");

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // a last shot wins behind another window, where a closed game would count as given up
    public void A_win_is_stored_whole_or_not_at_all_whenever_the_game_is_killed(bool hasFocus)
    {
        Level.Value = 84;
        MainSequenceService.Instance.ExitInitialPhase();
        Pass(TimeSpan.FromSeconds(1));
        DartNightService.Instance.Join("manual");
        DailyTaskService.Instance.Tick();
        DailyTaskService.Instance.MarkStartIntroShown();
        TowerTrapEventController.Instance.Join(default);
        Play("""{"Id": "Table_Rect", "Position": {"y": 3}}, {"Id": "Can_2", "Position": {"y": 4}}""");
        if (!hasFocus) App.SetFocus(false);
        Pass(TimeSpan.FromSeconds(1));
        ArrivesOnceWheneverKilled(static () => Toys[0].FallOff(), Describe);
    }

    static string Describe() =>
        $"{Possessions()}, level {Level.Value}, {StatsService.Instance.RawWinStreak} in a row, "
        + $"{DartNightService.Instance.PlayerScore} darts after {DartNightService.Instance.StreakWins} wins, "
        + $"{DailyTaskService.Instance.GetCounter("win_count")} for the tasks, lighthouse {RoadRunnerEventController.Instance.Progress}, "
        + $"tower {TowerTrapEventController.Instance.Progress}";
}
