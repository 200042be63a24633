using Core.LiveOps;
using Core.LiveOps.DailyReward;
using Core.LiveOps.DorvoChoiceOffer;
using Core.LiveOps.DynamicDorvoChoiceOffer;
using Core.LiveOps.PushTheTempo;
using Core.LiveOps.TroubleTrap;
using Core.LiveOps.WatchAndWinOffer;
using Core.Shop;
using Core.UI;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using Driver;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Promises;
using Game.Tests.UI;

namespace Game.Tests.LiveOps;

/// <summary>
/// What can happen to an event or offer while the player looks at it. Features, screens and flows aren't listed: they are found among
/// the services, the hub's slots and the menu's queue, and all stand open at once.
/// </summary>
public sealed class FollowingScreensTests : HubTest
{
    readonly List<Promise> m_flows = [];

    public enum Moment { Screen, Results, Introduction }

    public enum Change { SwitchedOff, SwitchedOffAndOn, NewDocument, TimeOver, Locked, AnotherSave }

    static IEnumerable<ILiveOpsFeature> Features => Service.Services.OfType<ILiveOpsFeature>();

    static IEnumerable<ScreenSlot> Slots => HubSlots.Of(Hub);

    static IEnumerable<FeatureScreen> FeatureScreens =>
        Slots.OfType<FeatureScreen>().Where(static slot => slot.Existing is var screen && screen != null && FeatureOf(screen) != null);

    static IEnumerable<Button> MenuButtons =>
        Hub.MainUI.GetAllBelow<Button>().Where(static button => FeatureOf(button) != null);

    public static TheoryData<Moment, Change> Table
    {
        get
        {
            var table = new TheoryData<Moment, Change>();
            foreach (var moment in Enum.GetValues<Moment>())
            {
                foreach (var change in Enum.GetValues<Change>()) table.Add(moment, change);
            }

            return table;
        }
    }

    [Theory]
    [MemberData(nameof(Table))]
    public void A_screen_follows_what_it_shows(Moment moment, Change change)
    {
        BeginEverything();
        Open(moment);
        Assert.True(Hub.BlockingScreens.Count() > 7, Join(Hub.BlockingScreens));

        // Some say something else each time they are opened.
        var restless = moment == Moment.Screen ? FindLies().Select(static lie => lie.Screen).ToHashSet() : [];
        Apply(change);
        RunSeconds(1);
        Assert.Equal("", Join(FeatureScreens.Where(IsShownInVain).Select(static slot => slot.Name)));
        Assert.Equal("", Join(Features.Where(IsTeasedInVain).Select(static feature => feature.FeatureKey)));
        Assert.Equal("", Join(FindLies().Where(lie => !restless.Contains(lie.Screen))));

        AnswerAll();
        if (change != Change.SwitchedOff) ClaimAll();
        Assert.Equal("", Join(Hub.BlockingScreens));
        Assert.Equal("", Join(Features.Where(static feature => feature.OwedCount > 0).Select(static feature => feature.FeatureKey)));
        Assert.All(m_flows, static flow => Assert.True(flow.IsCompleted));
        Assert.False(UIInputBlocker.Instance.IsBlocked);
        Assert.DoesNotContain(TakeProblems(), static problem =>
            !problem.Contains("Unhandled lifecycle event") && !problem.Contains("this version doesn't know")); // All get one text.
    }

    [Fact]
    public void A_screen_that_closes_at_the_end_says_why()
    {
        BeginEverything();
        foreach (var slot in Slots) slot.Ensure();
        var warning = Hub.WarningTextPlayer!.Owner.GetBelow<Text>(includeInactive: true)!;
        List<string> silent = [];
        foreach (var slot in FeatureScreens.OrderBy(static slot => FeatureOf(slot.Existing!)!.RemainingMs).ToArray())
        {
            var feature = FeatureOf(slot.Existing!)!;
            slot.Show();
            RunSeconds(1);
            bool wasShown = slot.IsShown;
            warning.Value = "";
            MoveClock(TimeSpan.FromMilliseconds(feature.RemainingMs));
            RunSeconds(1);
            if (wasShown && !slot.IsShown && warning.Value.Length == 0) silent.Add(slot.Name!);
            Hub.CloseAllPopups();
        }

        Assert.Equal("", Join(silent));
        TakeProblems();
    }

    /// <summary>The store may approve a purchase long after it was asked for.</summary>
    [Fact]
    public void An_offer_that_is_paid_late_while_it_is_shown_is_not_called_expired()
    {
        BeginEverything();
        foreach (var slot in Slots) slot.Ensure();
        var warning = Hub.WarningTextPlayer!.Owner.GetBelow<Text>(includeInactive: true)!;
        List<string> paid = [], misled = [];
        foreach (var slot in FeatureScreens.ToArray())
        {
            if (FeatureOf(slot.Existing!) is not ILiveOpsOffer { HasActiveEvent: true } offer) continue;
            slot.Show();
            RunSeconds(1);
            warning.Value = "";
            if (!slot.IsShown || !Pay(offer)) continue;
            RunSeconds(1);
            paid.Add(slot.Name!);
            if (warning.Value.Length > 0) misled.Add(slot.Name!);
            Hub.CloseAllPopups();
        }

        Assert.True(paid.Count > 4, Join(paid));
        Assert.Equal("", Join(misled));
    }

    [Fact]
    public void What_was_bought_is_shown_also_if_all_is_switched_off_before()
    {
        BeginEverything();
        foreach (var offer in Features.OfType<ILiveOpsOffer>()) Pay(offer);
        string[] due = ListDue();
        Assert.True(due.Length > 3, Join(due));
        Switch(false);
        Assert.Equal("", Join(due.Except(ListDue())));

        // The menu's own flow takes over from the wheel.
        static string[] ListDue() =>
            [.. DueFlows(Moment.Results).Select(static flow => flow.Name).Where(static name => !name.StartsWith("PushTheTempo"))];
    }

    [Theory]
    [InlineData(0)]
    [InlineData(8)]
    public void What_was_won_is_shown_as_soon_as_its_feature_is_switched_off(int daysLater)
    {
        BeginEverything();
        Earn(daysLater);
        List<string> shown = [], silent = [];
        foreach (var feature in Features.Where(static feature => feature.OwedCount > 0).ToArray())
        {
            Switch(feature, on: false);
            if (feature.IsFeatureEnabled) continue; // It goes on to its end.
            RunSeconds(1);
            (Hub.IsAnyBlockingUIShown ? shown : silent).Add(feature.FeatureKey);
            AnswerAll();
        }

        Assert.Equal("", Join(silent));
        Assert.True(shown.Count > 3, Join(shown));
    }

    [Fact]
    public void What_was_claimed_isnt_shown_again_if_the_game_ends_while_it_flies()
    {
        string[] names = ClaimResults();
        Assert.True(names.Length > 7, Join(names));
        QuitAndStart();
        OpenMenu();
        CurrentLevel.Value = 120;
        var due = DueFlows(Moment.Results).SelectMany(static flow => flow.Opens);
        Assert.Equal("", Join(due.Select(static slot => slot.Name).Intersect(names)));
    }

    [Fact]
    public void No_round_begins_while_the_game_ends()
    {
        ClaimResults();
        string[] begun = ListRounds();
        App.Shutdown();
        Assert.Equal("", Join(ListRounds().Except(begun)));

        static string[] ListRounds() =>
            [.. Features.Where(static feature => feature.HasActiveEvent).Select(static feature => feature.RoundId)];
    }

    /// <summary>The player couldn't see it, and its coins would be missing in the level's counter.</summary>
    [Fact]
    public void What_is_owed_stays_so_while_all_is_switched_off_in_a_level()
    {
        BeginEverything();
        LevelWinLiveOps.DebugApplyBatchWins(12, firstTry: true, out _, out _, out _);
        Hub.ShowMainMenu(false);
        int[] owed = [.. Features.Select(static feature => feature.OwedCount)];
        Assert.True(owed.Sum() > 0);
        Switch(false);
        RunSeconds(1);
        Assert.Equal(owed, Features.Select(static feature => feature.OwedCount));
    }

    static string Join<T>(IEnumerable<T> names) => string.Join(", ", names);

    static bool IsShownInVain(FeatureScreen slot) => slot.IsShown && !FeatureOf(slot.Existing!)!.IsFeatureEnabled;

    /// <summary>Its button names a level that the player has reached.</summary>
    static bool IsTeasedInVain(ILiveOpsFeature feature) => feature.IsTeaserCandidate && CurrentLevel.Value >= feature.UnlockLevel;

    /// <summary>What was claimed still flies.</summary>
    /// <returns>The screens that show it.</returns>
    string[] ClaimResults()
    {
        BeginEverything();
        Open(Moment.Results);
        var claimed = Slots.OfType<ResultsSlot>().Where(static slot => slot.IsShown).ToList();
        foreach (var slot in claimed) slot.Get<RewardResultsPopup>()!.OnClaimClicked();
        RunSeconds(0.2);
        return [.. claimed.Select(static slot => slot.Name!)];
    }

    void Open(Moment moment)
    {
        if (moment == Moment.Results) Earn(daysLater: 8);
        if (moment == Moment.Screen)
        {
            foreach (var slot in Slots) slot.Ensure();
            foreach (var slot in FeatureScreens.ToArray()) slot.Show();
        }
        else m_flows.AddRange(DueFlows(moment).ToArray().Select(static flow => flow.ExecuteSequenceAsync()));

        RunSeconds(2);
    }

    static ILiveOpsFeature? FeatureOf(Button button) =>
        button.Owner.TryGet(out ILiveOpsPrioritizedButton? own) ? own.PrioritySource as ILiveOpsFeature : null;

    static ILiveOpsFeature? FeatureOf(SceneObject screen)
    {
        for (var type = screen.TryGet(out Popup? popup) ? popup.GetType() : null; type != null; type = type.BaseType)
        {
            if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(LiveOpsPopup<>))
                return Features.First(feature => feature.GetType() == type.GenericTypeArguments[0]);
        }

        return null;
    }

    static IEnumerable<BlockSequence> DueFlows(Moment moment) =>
        from flow in MainSequenceService.Instance.Flows
        let attached = flow.Attached
        where attached != null && attached.GetType().Namespace != typeof(MainSequenceService).Namespace
        where attached.Opens.Any(static slot => slot is ResultsSlot) == (moment == Moment.Results)
        where attached.CanExecuteSequence()
        select attached;

    static void BeginEverything()
    {
        Config.Set("RA_SessionCount", 5);
        CurrentLevel.Value = 120;
        MainSequenceService.Instance.ExitInitialPhase();
        TroubleTrapEventController.DebugKeepOpen = true;
        PushTheTempoService.Instance.DebugStartEvent(600, slot: 0);
        RunSeconds(0.1);
        DorvoChoiceOfferService.Instance.OnLevelStarted(120);
        DorvoChoiceOfferService.Instance.DebugTriggerNow(0);
        DynamicDorvoChoiceOfferService.Instance.DebugTriggerNow(0);
        RunSeconds(0.1);
    }

    void Earn(int daysLater)
    {
        LevelWinLiveOps.DebugApplyBatchWins(12, firstTry: true, out _, out _, out _);
        PushTheTempoService.Instance.CommitFreeSpin();
        DailyRewardEventService.Instance.SelectCard(2);
        for (int i = 0; i < 3 && WatchAndWinOfferService.Instance.BeginAd("a", null); i++)
            WatchAndWinOfferService.Instance.RegisterAdWatched();
        foreach (var offer in Features.OfType<ILiveOpsOffer>()) Pay(offer);
        MoveClock(TimeSpan.FromDays(daysLater));
        RunSeconds(0.1);
    }

    static bool Pay(ILiveOpsOffer offer)
    {
        if (ShopProductRegistrar.FindRow(offer.AnalyticsContext.OfferId) is not { ProductId: var product } row) return false;
        ShopProductRegistrar.Grant(row, PurchaseDelivery.Simulated(product, offer.FeatureKey, offer.RoundId, product));
        return true;
    }

    void Apply(Change change)
    {
        switch (change)
        {
            case Change.SwitchedOff: Switch(false); break;
            case Change.SwitchedOffAndOn:
                Switch(false);
                RunSeconds(0.5);
                Switch(true);
                break;
            case Change.NewDocument: SendDocuments(static _ => "{}"); break;
            case Change.Locked:
                SendDocuments(static key => $$"""{"{{key}}_unlock_level":9999,"{{key}}_unlock_after_level":9999}""");
                break;
            case Change.TimeOver: MoveClock(TimeSpan.FromDays(8)); break;
            case Change.AnotherSave:
                Hub.CloseAllPopups();
                Hub.ShowLoadingForReset(ReplaceSave, null);
                RunSeconds(1.5);
                break;
        }
    }

    static void Switch(bool on)
    {
        foreach (var feature in Features) Switch(feature, on);
    }

    static void Switch(ILiveOpsFeature feature, bool on)
    {
        Config.Set(feature.FeatureKey + "_enabled", on);
        Config.Set($"ab_{feature.FeatureKey.Replace("_", "")}_enabled", on);
    }

    static void SendDocuments(Func<string, string> write)
    {
        foreach (var feature in Features)
        {
            string key = feature.FeatureKey;
            foreach (string suffix in new[] { "", "_1", "_2" }) Config.Set($"{key}_config{suffix}", write(key));
        }

        Config.Set("buy_all_offer_config", write("dynamic_dorvo_choice_offer"));
    }

    /// <summary>A new player's save takes the place of this one.</summary>
    static void ReplaceSave()
    {
        var keys = new List<string>();
        PlayerSaveService.Instance.GetKeys(keys);
        foreach (string key in keys) Config.Delete(key);
        CurrentLevel.Value = 5;
        foreach (var service in Service.Services.OfType<IPlayerSaveReloadable>().ToArray()) service.OnPlayerSaveReset();
    }

    /// <summary>What open screens would say if they were opened anew, and don't say now.</summary>
    static List<(string Screen, string Lie)> FindLies()
    {
        var lies = new List<(string, string)>();
        foreach (var slot in FeatureScreens.Where(static slot => slot.IsShown).ToArray())
        {
            var (feature, before) = (FeatureOf(slot.Existing!)!, Read(slot));
            string round = feature.RoundId;
            slot.Existing!.SetActive(false);
            slot.Show();
            RunSeconds(1);
            var after = Read(slot);
            if (!slot.IsShown) lies.Add((slot.Name!, "it doesn't open any more"));
            else if (feature.RoundId == round && after.Except(before).ToArray() is { Length: > 0 } news)
                lies.Add((slot.Name!, string.Join(", ", news)));
        }

        return lies;
    }

    /// <summary>Without lists, which open at another place than they were scrolled to.</summary>
    static List<string> Read(ScreenSlot slot)
    {
        var listed = slot.Existing!.GetAllBelow<ScrollView>().SelectMany(static list => list.Owner.GetAllBelow<Text>());
        return [.. slot.Existing!.GetAllBelow<Text>().Except(listed).Select(static text => text.Value)];
    }

    /// <summary>Once all rounds are over, their buttons lead to whatever they still owe.</summary>
    void ClaimAll()
    {
        MoveClock(TimeSpan.FromDays(8));
        RunSeconds(0.5);
        for (int i = 0; i < 6; i++)
        {
            foreach (var button in MenuButtons.Where(static button => FeatureOf(button) is { OwedCount: > 0 }).ToArray())
            {
                button.Click();
                AnswerAll();
            }
        }
    }

    /// <summary>Presses whatever costs nothing until the player sees the menu.</summary>
    static void AnswerAll()
    {
        for (int quiet = 0, i = 0; quiet < 4 && i < 60; i++, quiet = Hub.IsAnyBlockingUIShown ? 0 : quiet + 1)
        {
            var buttons = Slots.Where(static slot => slot.IsShown).SelectMany(static slot => slot.Existing!.GetAllBelow<Button>())
                .Where(static button => button.Owner.GetBelow<StorePrice>() == null);
            if (Hub.IsTutorialTintShown) buttons = buttons.Concat(MenuButtons);
            foreach (var button in buttons.ToArray())
            {
                if (button != null) button.Click();
            }

            RunSeconds(0.5);
        }
    }
}
