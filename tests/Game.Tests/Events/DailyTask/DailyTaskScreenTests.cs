using Core.LiveOps;
using Core.LiveOps.DailyTask;
using Core.UI;
using Engine.UI;
using Game.Tests.UI;

namespace Game.Tests.Events;

public sealed class DailyTaskScreenTests : HubTest
{
    public DailyTaskScreenTests()
    {
        CurrentLevel.Value = 100;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.1);
    }

    static DailyTaskService Week => DailyTaskService.Instance;

    [Fact]
    public void The_list_can_be_closed_while_its_new_jobs_unlock()
    {
        Assert.Equal(0, Week.PendingUnlockAnimationStage);
        Hub.DailyTaskUI.Show();
        RunSeconds(0.5);
        Assert.Equal((-1, false), (Week.PendingUnlockAnimationStage, UIInputBlocker.Instance.IsBlocked));
    }

    [Fact]
    public void A_banner_makes_way_for_a_screen_and_the_next_one_waits_until_that_is_closed()
    {
        var notifier = Hub.DailyTaskNotificationUI.Get<DailyTaskCompletionNotifier>()!;
        var done = Week.Stages[0].Tasks.ConvertAll(static task => new DailyTaskCompletion(task, 0, task.Target, 0));
        Hub.DailyTaskNotificationUI.Show();
        notifier.Enqueue(done[..2]);
        RunSeconds(1);
        Assert.Equal(1, Opacity());

        Hub.SettingsUI.Show();
        RunSeconds(1);
        Assert.Equal(0, Opacity());
        Hub.SettingsUI.CloseAtOnce();
        RunSeconds(1);
        Assert.Equal(1, Opacity());

        float Opacity() => notifier.Owner.Get<CanvasGroup>()!.Alpha;
    }
}
