using System.Text.Json;
using Core.Events;
using Core.Gameplay;
using Core.LiveOps;
using Core.LiveOps.DartNight;
using Core.LiveOps.RoadRunner;
using Core.LiveOps.TowerTrap;
using Core.Lives;
using Core.Stats;

namespace Game.Tests.Gameplay.Attempts;

/// <summary>What each end of an attempt costs or brings a player who has won the level before.</summary>
public sealed class AttemptEndTests : AttemptTest
{
    static readonly string[] s_reports = ["level_end", "spending", "income", "liveops_run_ended"];

    [Theory]
    [InlineData(End.Won, "5 lives, won 2, failed 0, lighthouse 1/0, darts 2, tower 2", "level_end success, income level_end")]
    [InlineData(End.Lost, "4 lives, won 0, failed 1, lighthouse 0/0, darts 0, tower lost",
        "level_end out_of_moves, spending level_fail, liveops_run_ended")]
    [InlineData(End.GivenUp, "4 lives, won 0, failed 0, lighthouse 0/0, darts 0, tower lost",
        "level_end quit, spending level_quit, liveops_run_ended")]
    [InlineData(End.Closed, "4 lives, won 0, failed 1, lighthouse 0/0, darts 0, tower lost",
        "spending level_quit, liveops_run_ended")]
    [InlineData(End.Replaced, "5 lives, won 1, failed 0, lighthouse 0/1, darts 1, tower 1", "")]
    [InlineData(End.Left, "5 lives, won 1, failed 0, lighthouse 0/1, darts 1, tower 1", "")]
    public void Counts_everywhere_and_once(End end, string outcome, string reports)
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = 83;
        MainSequenceService.Instance.ExitInitialPhase();
        Pass(TimeSpan.FromSeconds(1));
        DartNightService.Instance.Join("manual");
        TowerTrapEventController.Instance.Join(default);
        LevelWinLiveOps.DebugApplyBatchWins(1, firstTry: true, out _, out _, out _);
        Play("""{"Id": "Table_Rect", "Position": {"y": 3}}, {"Id": "Can_2", "Position": {"y": 4}}""");
        SentEvents.Take();

        Bring(end);
        Assert.Null(LevelController.SessionId);
        string[] sent = SentEvents.Take();
        if (end != End.Closed) Controller.StopLevel();
        QuitAndStart();
        Assert.Equal(outcome, Describe());
        Assert.Equal(reports, string.Join(", ", sent.Select(Summarize).Where(static line => line != null)));
        QuitAndStart();
        Assert.Equal(outcome, Describe());
    }

    void Bring(End end)
    {
        switch (end)
        {
            case End.Won:
                Toys[0].FallOff();
                break;
            case End.Lost:
                Controller.NotifyMoveUsed(freeShot: false);
                Controller.DebugForceFail();
                Service.EventManager.SendEvent(new AddMovesFailedEvent());
                break;
            case End.GivenUp:
                Controller.NotifyLevelQuit();
                break;
            case End.Closed:
                QuitAndStart();
                break;
            case End.Replaced:
                Controller.AbandonForReset();
                break;
            case End.Left:
                Controller.StopLevel();
                break;
        }
    }

    static string Describe()
    {
        var tower = TowerTrapEventController.Instance;
        var ladder = RoadRunnerEventController.Instance.Progress;
        return $"{LifeService.Instance.Lives} lives, won {StatsService.Instance.RawWinStreak}, "
            + $"failed {Variable.Get<IntVariable>("fail_count").Value}, lighthouse {ladder.Step}/{ladder.Wins}, "
            + $"darts {DartNightService.Instance.StreakWins}, tower {(tower.IsEliminated ? "lost" : tower.Progress)}";
    }

    static string? Summarize(string report)
    {
        string name = report[..report.IndexOf(' ')];
        if (!s_reports.Contains(name)) return null;
        var parameters = JsonDocument.Parse(report[report.IndexOf('{')..]).RootElement;
        foreach (string key in new[] { "end_reason", "source" })
        {
            if (parameters.TryGetProperty(key, out var value)) return $"{name} {value}";
        }

        return name;
    }

    public enum End { Won, Lost, GivenUp, Closed, Replaced, Left }
}
