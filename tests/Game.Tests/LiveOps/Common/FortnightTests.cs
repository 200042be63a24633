using Core.LiveOps;
using Core.LiveOps.DailyReward;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.PowerPlay;
using Core.LiveOps.TowerTrap;
using Core.UI;
using Engine.Loop;
using Engine.UI.Widgets;
using Game.Tests.UI;

namespace Game.Tests.LiveOps;

/// <summary>A player who closes whatever opens, and accepts every invitation.</summary>
public sealed class FortnightTests : HubTest
{
    /// <summary>Tried in this order, to leave a screen.</summary>
    static readonly string[] s_waysOut = ["RaceButton", "JoinButton", "m_playButton", "CloseButton", "m_exitButton", "m_continueButton"];

    [Theory]
    [InlineData(1)]
    [InlineData(5)]
    public void X(int levelsADay)
    {
        var watch = System.Diagnostics.Stopwatch.StartNew();
        CurrentLevel.Value = 201; // beyond the journey, whose rungs would be paid in between
        var log = new List<string>();
        for (int day = 0; day < 14; day++)
        {
            QuitAndStart(TimeSpan.FromDays(day == 0 ? 0 : 1) - TimeSpan.FromMinutes(day == 0 ? 0 : 10 * levelsADay));
            Scenes.Load(UIController.SceneName, SceneLoadMode.Alone);
            RunFrames(3);
            Core.LiveOps.BrumoLeague.BrumoLeagueService.Instance.AcknowledgeIntro();
            Splash.AnnounceStart();
            log.Add($"day {day} {Time.UtcNow:ddd HH:mm} launch: {string.Join(' ', Visit())}");
            for (int level = 0; level < levelsADay; level++)
            {
                Service.EventManager.SendEvent(default(Core.Events.LevelStartedEvent));
                MoveClock(TimeSpan.FromMinutes(10));
                WinLevel(CurrentLevel.Value++);
                RunFrames(2);
                Core.Analytics.Offers.OfferMenuVisits.OnMenuEnabled();
                Service.EventManager.SendEvent(default(Core.Events.ReturnFromLevelEvent));
                log.Add($"   return: {string.Join(' ', Visit())}");
            }
            log.Add($"   {watch.ElapsedMilliseconds} ms race {PowerPlayEventController.Instance.HasJoinedWindow} tower {TowerTrapEventController.Instance.IsJoined} darts {DartNightService.Instance.Joined} tasks {DailyTaskService.Instance.IsIntroduced} cards {DailyRewardEventService.Instance.IsIntroduced}; owed {string.Join(' ', Service.Services.OfType<ILiveOpsFeature>().Where(f => f.OwedCount > 0).Select(f => f.FeatureKey + (f.HasActiveEvent ? "" : "!")))}");
        }
        File.WriteAllLines($"/tmp/queue-fortnight-{levelsADay}.txt", log);
    }

    List<string> Visit()
    {
        var opened = new List<string>();
        HashSet<string> before = [];
        for (int quiet = 0, i = 0; quiet < 10 && i < 700; i++)
        {
            RunFrames(1, 0.2);
            HashSet<string> now = [.. Hub.BlockingScreens];
            opened.AddRange(now.Except(before));
            before = now;
            quiet = now.Count > 0 || MainSequenceService.Instance.IsSequencePlaying ? 0 : quiet + 1;
            if (i == 699) opened.Add("STUCK");
            if (i % 3 == 0) foreach (string name in now) Leave(name);
        }

        return opened;
    }

    static void Leave(string name)
    {
        var buttons = Scenes.FindComponents<Button>().Where(b => b.IsActiveAndEnabled && b.Interactable && IsIn(b, name)).ToList();
        foreach (string way in s_waysOut)
        {
            var found = buttons.Find(b => b.Owner.Name == way);
            if (found != null) { found.Click(); return; }
        }
        var claim = buttons.Find(b => b.Owner.Name.Contains("laim") || b.Owner.Name.Contains("ontinue"));
        if (claim == null) claim = buttons.FirstOrDefault();
        if (claim != null) claim.Click();
    }

    static bool IsIn(Component b, string name)
    {
        for (var o = b.Owner; o != null; o = o.Parent) if (o.Name == name) return true;
        return false;
    }
}
