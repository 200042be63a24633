using Core.Events;
using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.LiveOps.ProgressOffer;
using Core.LiveOps.TroubleTrap;
using Core.LiveOps.WelcomeOffer;
using Core.UI;
using Engine.Content;
using Engine.UI.Widgets;
using Foundation.Promises;
using Game.Tests.UI;

namespace Game.Tests.LiveOps;

public sealed class MainSequenceTests : HubTest
{
    readonly List<string> m_ran = [];

    static MainSequenceService Queue => MainSequenceService.Instance;

    string Ran => string.Concat(m_ran);

    [Fact]
    public void Flows_run_one_at_a_time_by_priority_then_by_arrival_and_a_claim_goes_first()
    {
        Queue.ExitInitialPhase();
        var twice = Host("b", 2);
        using (Queue.BlockExecution())
        {
            foreach (var host in new[] { twice, Host("c", 2), Host("a", 1), twice }) Queue.Enqueue(host);
            Queue.Enqueue(Host("z", 9), isForced: true);
            RunSeconds(1);
            Assert.Equal("", Ran);
        }

        RunFrames(2);
        Assert.Equal("z", Ran);
        RunSeconds(1);
        Assert.Equal("zabc", Ran);
    }

    [Fact]
    public void A_flow_waits_for_its_conditions_while_others_pass_it()
    {
        Queue.ExitInitialPhase();
        var cover = new ScreenSlot("ui/Popup");
        cover.Show();
        var patient = Host("a", 1);
        var eager = Host("b", 2);
        eager.HeldBackBy = SequenceExecutionCondition.Allowed;
        Queue.Enqueue(patient, isForced: true);
        Queue.Enqueue(eager);
        RunSeconds(1);
        cover.Close();
        RunSeconds(1);

        Assert.Equal("ba", Ran);
    }

    [Fact]
    public void A_flow_that_throws_gives_the_input_back_and_the_queue_goes_on()
    {
        Queue.ExitInitialPhase();
        Queue.Enqueue(Host("a", 1, static () => throw new InvalidOperationException("broken")));
        Queue.Enqueue(Host("b", 2));
        Assert.True(UIInputBlocker.Instance.IsBlocked);
        RunSeconds(1);

        Assert.Equal(("ab", false), (Ran, UIInputBlocker.Instance.IsBlocked));
        Assert.Single(TakeProblems());
    }

    [Fact]
    public void A_screen_whose_file_is_damaged_doesnt_hold_up_the_flows_behind_it()
    {
        File.WriteAllText(PathOf("Damaged.xml"), "<Object");
        ContentFiles.AddFolder(Folder);
        Queue.ExitInitialPhase();
        var damaged = new MenuFlow { Priority = 1 };
        damaged.Graft(new Flow("a", m_ran, null) { Screen = new ScreenSlot("Damaged") });
        Queue.Enqueue(damaged);
        Queue.Enqueue(Host("b", 2));
        RunSeconds(1);

        Assert.Equal("ab", Ran);
        Assert.NotEmpty(TakeProblems());
    }

    [Fact]
    public void A_flow_offered_afresh_after_a_clear_during_its_run_runs_again()
    {
        Queue.ExitInitialPhase();
        var host = Host("a", 1);
        Queue.Enqueue(host);
        Queue.Enqueue(Host("b", 2));
        Queue.ClearQueue();
        Queue.Enqueue(host);
        RunSeconds(1);

        Assert.Equal("aa", Ran);
    }

    [Fact]
    public void A_follow_up_goes_next_and_one_with_nothing_to_show_claims_nothing()
    {
        Queue.ExitInitialPhase();
        Assert.False(Queue.EnqueueFollowUp(new MenuFlow()));
        Queue.Enqueue(Host("a", 1, () => Queue.EnqueueFollowUp(Host("z", 9))));
        Queue.Enqueue(Host("b", 2));
        RunSeconds(1);

        Assert.Equal("azb", Ran);
    }

    [Fact]
    public void Returns_from_levels_offer_the_cleanup_and_then_the_loop_and_the_bypass_in_turn()
    {
        foreach (var (name, priority) in new[] { ("c", 3), ("b", 2), ("a", 1) })
            Bind(name, priority, HandledEventKind.ReturnFromLevel);
        Bind("Z", 4, HandledEventKind.ReturnFromLevel, HandledEventKind.ReturnFromLevelBypass);
        Bind("K", 1, HandledEventKind.ReturnFromLevelCleanup);
        Bind("Y", 1, HandledEventKind.ReturnFromLevelBypass);
        Send<ReturnFromLevelEvent>();
        for (int i = 0; i < 4; i++)
        {
            Send<LevelStartedEvent>();
            Send<ReturnFromLevelEvent>();
            m_ran.Add(" ");
        }

        // Without a level in between, the phase stays.
        Send<ReturnFromLevelEvent>();
        Assert.Equal("K abc YZ abc abc", Ran);
    }

    [Theory]
    [InlineData("abcd", "abc")]
    [InlineData("abOP", "abO")]
    [InlineData("aOPQ", "aOe")]
    [InlineData("OPcd", "OPc")]
    [InlineData("zaybcd", "zaybc")]
    public void Three_flows_open_on_a_visit_besides_the_prizes_and_a_second_offer_is_never_the_last(string due, string opened)
    {
        Queue.ExitInitialPhase();
        foreach (var (priority, name) in due.Index()) Bind($"{name}", priority, HandledEventKind.ReturnFromLevel);
        Queue.EnqueueSequencesForEvent(HandledEventKind.ReturnFromLevel);
        RunSeconds(2);
        Queue.EnqueueByItself(Host("e", 0));
        RunSeconds(0.5);
        Assert.Equal(opened, Ran);
    }

    [Fact]
    public void The_level_button_first_lets_through_what_the_menu_still_has_to_show()
    {
        Queue.ExitInitialPhase();
        using (Queue.BlockExecution())
        {
            Queue.Enqueue(Host("a", 1));
            Hub.MainUI.GetBelow<LevelStartButton>()!.Get<Button>()!.Click();
            RunSeconds(0.5);
            Assert.False(Hub.PlayPopup.IsShown);
        }

        RunSeconds(0.5);
        Assert.Equal(("a", true, false), (Ran, Hub.PlayPopup.IsShown, UIInputBlocker.Instance.IsBlocked));
    }

    [Fact]
    public void A_loop_flow_that_the_player_asks_for_is_not_counted()
    {
        Queue.SetMenuLoopCapOverride(1);
        Queue.ExitInitialPhase();
        var hosts = "abc".Select((name, i) => Bind($"{name}", i, HandledEventKind.ReturnFromLevel)).ToList();
        using (Queue.BlockExecution())
        {
            Queue.EnqueueSequencesForEvent(HandledEventKind.ReturnFromLevel);
            Queue.Enqueue(hosts[2]);
        }

        RunSeconds(1);
        Assert.Equal("ac", Ran);
    }

    [Fact]
    public void The_play_popup_pauses_the_queue_until_it_is_gone_by_any_way()
    {
        Queue.ExitInitialPhase();
        var host = Host("a", 1);
        host.HeldBackBy = SequenceExecutionCondition.Allowed;
        Hub.ShowPlayPopup(true);
        Queue.Enqueue(host);
        RunSeconds(1);
        Assert.Equal("", Ran);

        Hub.CloseAllPopups();
        RunSeconds(1);
        Assert.Equal("a", Ran);
    }

    [Fact]
    public void A_flow_that_its_own_test_claims_leaves_no_claim_behind()
    {
        Queue.ExitInitialPhase();
        var (host, flow) = (new MenuFlow(), new Flow("a", m_ran, null));
        host.Graft(flow);
        using (Queue.BlockExecution())
        {
            Queue.Enqueue(host);
            flow.Asked = () => Queue.Enqueue(host, isForced: true);
        }

        RunSeconds(1);
        Assert.Equal(("a", false), (Ran, Queue.HasStandingClaim));
    }

    [Fact]
    public void A_flow_whose_own_test_opens_a_popup_waits_for_that_popup()
    {
        Queue.ExitInitialPhase();
        var (cover, host, flow) = (new ScreenSlot("ui/Popup"), new MenuFlow(), new Flow("a", m_ran, null));
        host.Graft(flow);
        using (Queue.BlockExecution())
        {
            Queue.Enqueue(host);
            flow.Asked = () => cover.Show();
        }

        RunSeconds(1);
        Assert.Equal("", Ran);

        flow.Asked = null;
        cover.Close();
        RunSeconds(1);
        Assert.Equal("a", Ran);
    }

    [Fact]
    public void The_launch_tries_results_before_starts()
    {
        Assert.False(Queue.Enqueue(Host("x", 0)));
        Bind("c", 0).AtLaunch = Bind("d", 1).AtLaunch = InitialShowStage.Start;
        Bind("b", 7).AtLaunch = Bind("a", 5).AtLaunch = InitialShowStage.Result;
        Queue.Flows.Add(new MenuFlow { AtLaunch = InitialShowStage.Result });
        Service.EventManager.SendEvent(new GameInitializedEvent());
        Assert.False(LiveOpsSessionPhase.HoldsWindowStart(startsAtAppOpen: true));
        RunSeconds(1);

        Assert.Equal(("abc", 2, 1), (Ran, Queue.InitialResultShows, Queue.InitialStartShows));
        Assert.True(LiveOpsSessionPhase.HoldsWindowStart(startsAtAppOpen: true));
    }

    [Fact]
    public void A_level_ends_a_launch_that_waits()
    {
        Bind("a", 1).AtLaunch = Bind("b", 2).AtLaunch = InitialShowStage.Start;
        _ = Queue.BlockExecution();
        Send<GameInitializedEvent>();
        Send<LevelStartedEvent>();

        Assert.Equal(("", false), (Ran, Queue.IsLaunchPassActive));
    }

    [Fact]
    public void A_flow_that_stays_shut_says_why()
    {
        Queue.SetMenuLoopCapOverride(1);
        var (first, second) = (Bind("a", 1, HandledEventKind.ReturnFromLevel), Bind("b", 2, HandledEventKind.ReturnFromLevel));
        Says("only at the game's start");
        for (int i = 0; i < 2; i++)
        {
            Send<LevelStartedEvent>();
            Send<ReturnFromLevelEvent>();
            if (i == 0) Says("is a ReturnFromLevelCleanup");
        }

        Assert.Equal("a", Ran);
        Says("has shown 1 of 1 flows");
        Queue.Enqueue(first);
        Says("a is running");

        var cover = new ScreenSlot("ui/Popup");
        cover.Show();
        Says("Popup is open");
        using (Queue.BlockExecution()) Says("holds the queue");
        second.Graft(new WellDoneSequence());
        Says("it has nothing to show (WellDoneSequence.CanExecuteSequence)");
        CurrentLevel.Value = 60;
        second.Graft(new TroubleTrapStartSequence());
        Says("Crumbly Castle has taken its place");
        second.Graft(new BrumoLeagueWeekStartSequence());
        Says("it opens at level 66");
        Config.Set("progress_offer_enabled", "0");
        second.Graft(new ProgressOfferEndRewardSequence());
        Says("its feature is switched off");
        second.Graft(new WelcomeOfferEndRewardSequence());
        Says("it has nothing to show (WelcomeOfferEndRewardSequence.IsDue), and no round");

        void Says(string reason) => Assert.Contains(reason, Queue.WhyNot(second), StringComparison.Ordinal);
    }

    [Fact]
    public void Asking_why_the_flows_stay_shut_changes_nothing()
    {
        Queue.ExitInitialPhase();
        CurrentLevel.Value = 60;
        RunSeconds(1);
        MoveClock(TimeSpan.FromDays(30));
        var before = Saved();
        foreach (var flow in Queue.Flows) Queue.WhyNot(flow);
        Assert.Equal(before, Saved());

        static string[] Saved()
        {
            List<string> keys = [];
            Config.GetKeys(keys);
            return [.. keys.Order(StringComparer.Ordinal).Select(static key => $"{key} = {Config.Get(key, "")}")];
        }
    }

    static void Send<T>() where T : struct, IEvent
    {
        Service.EventManager.SendEvent(default(T));
        RunSeconds(1);
    }

    MenuFlow Host(string name, float priority, Action? atEnd = null)
    {
        var host = new MenuFlow { Priority = priority };
        host.Graft(name[0] > 'x' ? new PrizeFlow(name, m_ran) : char.IsBetween(name[0], 'O', 'Q') ? new OfferFlow(name, m_ran)
            : new Flow(name, m_ran, atEnd));
        return host;
    }

    /// <summary>Takes the place of the features' own flows, which would run in between.</summary>
    MenuFlow Bind(string name, float priority, params HandledEventKind[] kinds)
    {
        var host = Host(name, priority);
        host.OfferedAt = [.. kinds];
        Queue.Flows.RemoveAll(static flow => !flow.Children.OfType<Flow>().Any());
        Queue.Flows.Add(host);
        return host;
    }

    sealed class PrizeFlow(string name, List<string> ran) : Flow(name, ran, null), IMenuLoopUncounted;

    sealed class OfferFlow(string name, List<string> ran) : Flow(name, ran, null), IMenuLoopOffer;

    class Flow(string name, List<string> ran, Action? atEnd) : BlockSequence
    {
        public override string Name => name;

        public ScreenSlot? Screen { get; init; }

        public override IReadOnlyList<ScreenSlot> Opens => Screen != null ? [Screen] : [];

        public Action? Asked { get; set; }

        public override bool CanExecuteSequence()
        {
            Asked?.Invoke();
            return true;
        }

        public override bool WillExecuteBlockAction() => true;

        public override async Promise ExecuteSequenceAsync()
        {
            ran.Add(name);
            await Promise.WaitFrames(5);
            atEnd?.Invoke();
        }
    }
}
