using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.PowerPlay;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.TroubleTrap;
using Core.UI;
using Engine.UI;
using Game.Tests.UI;

namespace Game.Tests.LiveOps;

public sealed class EmptyResultTests : HubTest
{
    [Theory]
    [InlineData(PowerPlayEventController.Key, 1)]
    [InlineData(TowerTrapEventController.Key, 1)]
    [InlineData(TroubleTrapEventController.Key, 3)]
    [InlineData(DartNightService.Key, 3)]
    [InlineData(DailyTaskService.Key, 7)]
    [InlineData(BrumoLeagueService.Key, 7)]
    public void A_round_that_won_nothing_opens_no_screen_and_the_next_invitation_tells_once_how_it_ended(string key, int days)
    {
        CurrentLevel.Value = 100;
        TroubleTrapEventController.DebugKeepOpen = key == TroubleTrapEventController.Key;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.1);
        var feature = Service.Services.OfType<ILiveOpsFeature>().Single(each => each.FeatureKey == key);
        var (invitation, told) = Begin(key);
        string round = feature.RoundId;
        MoveClock(TimeSpan.FromDays(days));
        RunSeconds(0.1);
        Assert.True(feature.HasEmptyResult);
        Assert.DoesNotContain(MainSequenceService.Instance.Flows, flow =>
            flow.AtLaunch == InitialShowStage.Result && flow.Attached is { } attached && attached.GetType().Namespace == feature.GetType().Namespace
            && attached.CanExecuteSequence());

        string end = told();
        MainSequenceService.Instance.AdvancePhase();
        Assert.Equal((false, true), (feature.HasEmptyResult, feature.HasActiveEvent));
        Assert.NotEqual(round, feature.RoundId);
        invitation.Show();
        Assert.Contains(Scenes.FindComponents<Text>(), text => text.Value == end);
        Assert.Null(feature.TakeUntoldResult());
    }

    /// <returns>The next invitation, and what it says of the round once that is over.</returns>
    static (ScreenSlot Invitation, Func<string> Told) Begin(string key)
    {
        switch (key)
        {
            case PowerPlayEventController.Key:
                var race = PowerPlayEventController.Instance;
                race.StartSession(PowerPlayEventController.JoinSurfaceStartPopup);
                return (Hub.PowerPlayStartPopupUI, () => $"Your place in the last race: {race.ResolveRank}");
            case TowerTrapEventController.Key:
                TowerTrapEventController.Instance.Join(TowerTrapEventController.JoinSource.StartPopup);
                TowerTrapEventController.Instance.OnLevelWon(100);
                return (Hub.TowerTrapStartPopupUI, static () => "Last climb: ledge 1\nWin 3 levels in a row today!");
            case TroubleTrapEventController.Key:
                TroubleTrapEventController.Instance.Join();
                TroubleTrapEventController.Instance.OnLevelWon(100);
                return (Hub.TroubleTrapStartPopup, static () => "Last crossing: stone 1\nWin 7 levels in a row!");
            case DartNightService.Key:
                DartNightService.Instance.Join("manual");
                return (Hub.DartNightStartPopup, static () =>
                    $"Your place last time: {DartNightService.Instance.GetPlayerRank()}\nWin levels in a row for more darts!");
            case DailyTaskService.Key:
                var list = DailyTaskService.Instance;
                list.MarkStartIntroShown();
                foreach (var task in list.Stages[0].Tasks) list.ClaimTask(task.Id);
                int done = list.Stages[0].Tasks.Count(task => list.IsTaskClaimed(task.Id));
                return (Hub.DailyTaskUI, () => $"Jobs done last time: {done}");
            default:
                BrumoLeagueService.Instance.AcknowledgeIntro();
                return (Hub.BrumoLeagueUI, static () => "The league played on while you were away");
        }
    }
}
