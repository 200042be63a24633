using Core.Analytics.Offers;
using Core.Events;
using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.Journey;
using Core.LiveOps.PowerPlay;
using Core.LiveOps.TowerTrap;
using Core.UI;
using Engine.UI.Widgets;
using Game.Tests.UI;

namespace Game.Tests.LiveOps;

/// <summary>Two weeks with all events and offers, of a player who joins whatever invites them and closes all else.</summary>
public sealed class FortnightTests : HubTest
{
    readonly List<string> m_faults = [];
    readonly HashSet<string> m_owing = [], m_uninvited = [];

    static MainSequenceService Queue => MainSequenceService.Instance;

    [Theory]
    [InlineData(1, true)]
    [InlineData(5, false)]
    public void No_visit_opens_more_than_three_screens_and_the_prizes_and_nothing_comes_too_late(int levelsADay, bool quitsDaily)
    {
        const int Days = 14;
        CurrentLevel.Value = 201;
        JourneyService.Instance.SetAnimatedThroughLevel(int.MaxValue);
        BrumoLeagueService.Instance.AcknowledgeIntro();
        int daysWithOffers = 0;
        for (int day = 0; day < Days; day++)
        {
            var today = new List<string>();
            if (quitsDaily) today.AddRange(Launch());
            for (int level = 0; level < levelsADay; level++) today.AddRange(PlayLevel());
            foreach (string daily in new[] { "PowerPlayStart", "TowerTrapStart", "DailyReward" })
            {
                if (!today.Contains(daily) && day > 0) m_faults.Add($"{daily} is missing on day {day}");
            }

            Join();
            daysWithOffers += today.Any(IsOffer) ? 1 : 0;
            MoveClock(TimeSpan.FromDays(1) - levelsADay * TimeSpan.FromMinutes(10));
        }

        Assert.Empty(m_faults);
        Assert.InRange(daysWithOffers, 4, Days);

        List<string> PlayLevel()
        {
            NoteLate(m_uninvited, "hasn't invited the player, whose wins don't count", static feature =>
                feature.FeatureKey == DartNightService.Key ? DartNightService.Instance.NeedsStartIntro
                : feature.FeatureKey == DailyTaskService.Key && DailyTaskService.Instance.NeedsStartIntro);
            Service.EventManager.SendEvent(default(LevelStartedEvent));
            MoveClock(TimeSpan.FromMinutes(10));
            WinLevel(CurrentLevel.Value);
            OfferMenuVisits.OnMenuEnabled();
            Service.EventManager.SendEvent(default(ReturnFromLevelEvent));
            return Visit();
        }
    }

    List<string> Launch()
    {
        BeginLaunch();
        Splash.AnnounceStart();
        return Visit();
    }

    static void Join()
    {
        PowerPlayEventController.Instance.StartSession(PowerPlayEventController.JoinSurfacePlayPopup);
        TowerTrapEventController.Instance.Join(TowerTrapEventController.JoinSource.PlayPopup);
    }

    /// <returns>What has opened until the menu was quiet, prizes left out.</returns>
    List<string> Visit()
    {
        var (opened, before) = (new List<string>(), new HashSet<string>());
        for (int quiet = 0, frame = 0; quiet < 4; frame++)
        {
            RunFrames(1, 0.25);
            HashSet<string> shown = [.. Hub.BlockingScreens];
            if (!shown.IsSubsetOf(before)) opened.AddRange(shown.Except(before).Except(Prizes()));
            before = shown;
            if (frame % 2 == 0) foreach (string screen in shown) Leave(screen);
            quiet = shown.Count > 0 || Queue.IsSequencePlaying ? 0 : quiet + 1;
            if (frame > 400) throw new InvalidOperationException($"{string.Join(", ", shown)} stay open");
        }

        if (opened.Count > 3) m_faults.Add($"{string.Join(", ", opened)} have opened on one visit");
        NoteLate(m_owing, "still owes a prize", static feature => feature.OwedCount > 0 && !feature.HasActiveEvent);
        return opened;
    }

    /// <summary>One visit may pass; the second in a row is a fault.</summary>
    void NoteLate(HashSet<string> before, string fault, Predicate<ILiveOpsFeature> isLate)
    {
        string[] late = [.. Service.Services.OfType<ILiveOpsFeature>().Where(feature => isLate(feature)).Select(static feature => feature.FeatureKey)];
        m_faults.AddRange(late.Where(before.Contains).Select(key => $"{key} {fault}"));
        before.Clear();
        before.UnionWith(late);
    }

    static IEnumerable<string> Prizes() => Scenes.FindComponents<ResultsPopup>().Select(static prize => prize.Owner.Name);

    static bool IsOffer(string screen) => Array.Exists<ScreenSlot>(
        [Hub.ProgressOfferUI, Hub.StepOfferUI, Hub.WatchAndWinOfferUI, Hub.PushTheTempoUI, Hub.OnePlusOneOfferUI, Hub.WelcomeOfferUI],
        offer => offer.Name == screen);

    static void Leave(string screen)
    {
        var buttons = Scenes.FindComponents<Button>().FindAll(
            button => button.IsActiveAndEnabled && button.Interactable && IsBelow(button.Owner, screen));
        var exit = buttons.Find(static button => button.Owner.Name == "CloseButton");
        if (exit == null) exit = buttons.Find(static button => button.Owner.Name is "m_claimButton" or "m_continueButton");
        if (exit == null) exit = buttons.FirstOrDefault();
        if (exit != null) exit.Click();
    }

    static bool IsBelow(SceneObject? target, string screen) =>
        target != null && (target.Name == screen || IsBelow(target.Parent, screen));
}
