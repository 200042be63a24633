using System.Text.Json;
using System.Text.RegularExpressions;
using Core.Analytics.Offers;
using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.ChoiceOffers;
using Core.LiveOps.DorvoChoiceOffer;
using Core.LiveOps.DynamicDorvoChoiceOffer;
using Core.LiveOps.OnePlusOneOffer;
using Core.LiveOps.ProgressOffer;
using Core.LiveOps.PushTheTempo;
using Core.LiveOps.StepOffer;
using Core.LiveOps.WelcomeOffer;
using Core.Shop;
using Core.Shop.Data;
using Core.UI;
using Desktop.Store;
using DorvoBrumo.IAP;
using Engine.Loop;
using Engine.UI.Widgets;
using Game.Tests.UI;

namespace Game.Tests.Shop;

/// <summary>
/// Every product of the content, bought from its card, times whatever can happen before its goods are taken. It has been tapped in
/// vain before, by the buyer and by another account, when its card showed something else.
/// </summary>
public sealed partial class SaleTests : HubTest
{
    /// <summary>Switches, and what takes the place of one.</summary>
    static readonly (string Key, string Value)[] s_off =
    [
        .. new[] { "step", "progress", "welcome", "one_plus_one", "dorvo_choice" }
            .Select(static name => ($"{name}_offer_enabled", "0")),
        ("push_the_tempo_enabled", "0"),
        ("buy_all_offer_config", """{"dynamic_dorvo_choice_offer_unlock_level":1000000}"""),
    ];

    /// <summary>The daily tasks, for one, go on giving.</summary>
    static readonly List<string> s_sources = ["shop", "_offer", "push_the_tempo"];

    readonly Dictionary<string, long> m_arrived = [];

    /// <summary>What becomes of the offer, and when the store answers.</summary>
    public enum Fate
    {
        AnsweredAtOnce, AnsweredTwice, AnsweredLate, AnsweredAtNextStart, ApprovedNextDay, ApprovedNextWeek, ApprovedWithOtherGoods,
        BoughtAgainMeanwhile, OtherAccountBeforeAnswer, EndedBeforeAnswer, OffBeforeAnswer, LockedBeforeAnswer, EndedBeforeClaim,
        OffBeforeClaim, LockedBeforeClaim, KilledBeforeClaim,
    }

    /// <summary>Each fate once, with a product of every kind.</summary>
    public static IEnumerable<object[]> Sample
    {
        get
        {
            List<string> kinds = [.. FindProducts().DistinctBy(static product => product.TrimEnd([.. "0123456789"]))];
            return Enum.GetValues<Fate>().Select(fate => new object[] { kinds[(int)fate % kinds.Count], fate });
        }
    }

    public static IEnumerable<object[]> All =>
        from product in FindProducts() from fate in Enum.GetValues<Fate>() select new object[] { product, fate };

    static long Now => TimeUtility.UnixMilliseconds;

    [Theory]
    [MemberData(nameof(Sample))]
    public void What_the_card_showed_arrives_once(string product, Fate fate) => BuyAndMeet(product, fate);

    [Theory]
    [Trait("Category", "Long")]
    [MemberData(nameof(All))]
    public void What_the_card_showed_arrives_once_whatever_happens(string product, Fate fate) => BuyAndMeet(product, fate);

    [Theory]
    [InlineData("bundle1", true)]
    [InlineData("choice1", true)]
    [InlineData("choice1", false)]
    [InlineData("step", true)]
    [InlineData("step", false)]
    [InlineData("welcome", true)]
    [InlineData("welcome", false)]
    public void What_is_paid_late_is_revealed_whether_its_screen_has_closed_or_not(string product, bool hasClosed)
    {
        if (product == "step") product = StepOfferConfig.Settings.Steps[2].ProductId!;
        var kind = ShopProductRegistrar.FindRow(product)!.Sellers.Cast<ShopOfferKind?>().FirstOrDefault();
        PutOnSale(kind, product);
        Store.Behaviour = StoreBehaviour.Defer;
        Tap(kind, product);
        WaitForStore();
        if (hasClosed) Hub.CloseAllPopups();
        RunSeconds(1);
        Store.Behaviour = StoreBehaviour.Accept;
        Store.ApproveDeferred();
        AwaitDelivery();
        Hub.PurchaseCompletedUI.Get<PurchaseCompletedPopup>()!.OnActionButtonClicked();
        RunSeconds(5);
        Assert.Contains(Scenes.FindComponents<RewardResultsPopup>(), static results => results.IsActiveAndEnabled);
        Assert.True(PaidUnseen.IsEmpty);
        TakeProblems();
    }

    [Fact]
    public void Two_packages_of_one_offer_arrive_both_if_both_are_paid()
    {
        PutOnSale(ShopOfferKind.DorvoChoice, "choice1");
        SentEvents.Take();
        string[] products = ["choice1", "choice2"];
        var cards = Reward.Aggregate(products.SelectMany(static product => CardOf(ShopOfferKind.DorvoChoice, product)));
        foreach (var (product, store) in products.Zip([StoreBehaviour.Defer, StoreBehaviour.Accept]))
        {
            Store.Behaviour = store;
            Tap(ShopOfferKind.DorvoChoice, product);
            WaitForStore();
        }

        Store.ApproveDeferred();
        AwaitDelivery();
        Count();
        AssertArrived(cards);
        TakeProblems();
    }

    static IEnumerable<string> FindProducts()
    {
        string features = Path.Combine(ShippedContent.Folder, "features");
        return Directory.GetFiles(features, "*.xml", SearchOption.AllDirectories)
            .Where(static file => Path.GetFileName(Path.GetDirectoryName(file)) == "products")
            .Append(Path.Combine(features, "level-end-offers", "offers.json")).Order()
            .SelectMany(static file => ProductId().Matches(File.ReadAllText(file)))
            .Select(static match => match.Groups[1].Value.Replace("{app}", App.Identifier)).Append(IAPService.RemoveAdsSkuFamily[0]);
    }

    [GeneratedRegex("(?:productId=|\"sku\": )\"([^\"]+)\"")]
    private static partial Regex ProductId();

    void BuyAndMeet(string product, Fate fate)
    {
        foreach (string account in (string[])["other", "buyer"]) TapInVain(account, product);
        OpenMenu();
        var kind = ShopProductRegistrar.FindRow(product)?.Sellers.Cast<ShopOfferKind?>().FirstOrDefault();
        PutOnSale(kind, product);
        RunFrames(2);
        var card = Reward.Aggregate(CardOf(kind, product));
        SentEvents.Take();
        int payments = fate == Fate.BoughtAgainMeanwhile && product != IAPService.RemoveAdsSkuFamily[0] ? 2 : 1;

        Store.Behaviour = fate switch
        {
            Fate.AnsweredTwice => StoreBehaviour.Twice,
            Fate.AnsweredLate => StoreBehaviour.Late,
            Fate.AnsweredAtNextStart => StoreBehaviour.Never,
            <= Fate.AnsweredAtNextStart or >= Fate.EndedBeforeClaim => StoreBehaviour.Accept,
            _ => StoreBehaviour.Defer,
        };
        Tap(kind, product);
        WaitForStore();
        Meet(fate, () => Tap(kind, product), payments);
        TakeWhatIsLeft();
        TakeProblems();

        AssertArrived(card, payments);
    }

    void AssertArrived(IEnumerable<Reward> card, int payments = 1)
    {
        var expected = card.ToDictionary(static reward => ResourceNames.IncomeKey(reward.Type), reward => reward.Amount * payments);
        Assert.Equal(expected.OrderBy(static each => each.Key), m_arrived.OrderBy(static each => each.Key));
    }

    /// <summary>One payment is declined after it had waited. The next is never made: the game is closed before the sheet is.</summary>
    void TapInVain(string account, string product)
    {
        PlayAs(account);
        foreach (var store in (StoreBehaviour[])[StoreBehaviour.Defer, StoreBehaviour.Ask])
        {
            Store.Behaviour = store;
            var goods = new PurchaseGoods { Shown = [new("coin", 3)] };
            Assert.True(IAPService.Instance.Buy(product, new PurchaseContext { Goods = goods }, null));
            WaitForStore();
            Store.DeclineDeferred();
            RunFrames(2);
        }

        Restart();
    }

    void Meet(Fate fate, Action tapAgain, int payments)
    {
        switch (fate)
        {
            case Fate.AnsweredLate:
                MoveClock(TimeSpan.FromSeconds(11));
                AwaitDelivery();
                break;
            case Fate.ApprovedNextDay:
                MoveOn(TimeSpan.FromDays(1));
                break;
            case Fate.ApprovedNextWeek:
                MoveOn(TimeSpan.FromDays(8));
                break;
            case Fate.ApprovedWithOtherGoods:
                SellOtherGoods();
                MoveOn(TimeSpan.FromDays(8));
                break;
            case Fate.BoughtAgainMeanwhile:
                Store.Behaviour = StoreBehaviour.Accept;
                tapAgain();
                WaitForStore();
                break;
            case Fate.OtherAccountBeforeAnswer:
                PlayAs("other");
                break;
            case Fate.EndedBeforeAnswer or Fate.EndedBeforeClaim:
                EndRounds();
                break;
            case Fate.OffBeforeAnswer or Fate.OffBeforeClaim:
                foreach (var (key, value) in s_off) Config.Set(key, value);
                break;
            case Fate.LockedBeforeAnswer or Fate.LockedBeforeClaim:
                CurrentLevel.Value = 1;
                break;
        }

        TickAll();
        Store.Behaviour = StoreBehaviour.Accept;
        Store.ApproveDeferred();
        AwaitDelivery();
        if (fate != Fate.KilledBeforeClaim) Hub.CloseAllPopups();
        if (fate == Fate.OtherAccountBeforeAnswer)
        {
            Count();
            Assert.Empty(m_arrived);
            PlayAs("buyer");
        }

        Restart();
    }

    /// <summary>The session goes on, and so do the offers.</summary>
    void MoveOn(TimeSpan time)
    {
        MoveClock(time);
        TickAll();
        StepOfferService.Instance.AcknowledgeEmptyResults();
        WelcomeOfferService.Instance.AcknowledgeResults();
        RunFrames(2);
    }

    static void TickAll()
    {
        foreach (ILiveOpsFeature offer in Offers()) offer.Tick();
    }

    static IEnumerable<ILiveOpsFeature> Offers() =>
    [
        StepOfferService.Instance, ProgressOfferService.Instance, PushTheTempoService.Instance, WelcomeOfferService.Instance,
        OnePlusOneOfferService.Instance, DorvoChoiceOfferService.Instance, DynamicDorvoChoiceOfferService.Instance,
    ];

    static void EndRounds()
    {
        StepOfferService.Instance.DebugEndEventNow();
        ProgressOfferService.Instance.DebugExpireNow();
        PushTheTempoService.Instance.DebugEndEventNow();
        WelcomeOfferService.Instance.DebugEndEventNow();
        OnePlusOneOfferService.Instance.DebugEndEventNow();
        DorvoChoiceOfferService.Instance.DebugEndEventNow();
        DynamicDorvoChoiceOfferService.Instance.DebugEndEventNow();
    }

    static void SellOtherGoods()
    {
        const string Goods = """[{"t":0,"a":7}]""";
        string steps = string.Join(',', ShopProductRegistrar.RowsOf(ShopOfferKind.Step)
            .Select(static row => $$"""{"k":1,"p":"{{row.ProductId}}","r":{{Goods}}}"""));
        Config.Set("step_offer_config", $$"""{"step_offer_steps":[{{steps}}]}""");
        Config.Set("welcome_offer_config", $$"""{"welcome_offer_rewards":{{Goods}}}""");
        Config.Set("progress_offer_config", $$"""{"progress_offer_stages":[{"w":1,"r":{{Goods}}}]}""");
        Config.Set("push_the_tempo_config_1", $$"""{"push_the_tempo_tiles":{{Goods}}}""");
        Config.Set("push_the_tempo_config_2", $$"""{"push_the_tempo_tiles":{{Goods}}}""");
        Config.Set("dorvo_choice_offer_config", $$"""{"dorvo_choice_offer_package_1":{"p":"choice1","r":{{Goods}} } }""");
        Config.Set("buy_all_offer_config", $$"""
            {"dynamic_dorvo_choice_offer_variants": {"ice_cream": {"packages": [{"p": "cart1", "r": {{Goods}} }] } } }
            """);
        Config.Set(Egos.ConfigKey, """{"offers":[{"sku":"other","rewards":[{"id":"coin","amount":7}]}]}""");
    }

    /// <summary>The player leaves every offer as it stands.</summary>
    void TakeWhatIsLeft()
    {
        EndRounds();
        TickAll();
        StepOfferService.Instance.AcknowledgeResults();
        OnePlusOneOfferService.Instance.SettleAwaitingFreeClaim();
        ProgressOfferService.Instance.CollectEndedStagesForReveal();
        PushTheTempoService.Instance.ClaimBankedRewards(isAutoClaim: true);
        Count();
    }

    void Restart()
    {
        Count();
        KillAndStart();
        Store.Behaviour = StoreBehaviour.Accept;
        MainSequenceService.Instance.ExitInitialPhase();
        TickAll();
    }

    /// <summary>Adds up what the game has reported as given.</summary>
    void Count()
    {
        foreach (string sent in SentEvents.Take().Where(static sent => sent.StartsWith("income ")))
        {
            using var parsed = JsonDocument.Parse(sent["income ".Length..]);
            var report = parsed.RootElement;
            if (report.GetProperty("source").GetString() is not { } source || !s_sources.Exists(source.EndsWith)) continue;

            // An owned removal of ads is granted again at each start, and reported.
            if (report.GetProperty("applied_reason").GetString() == ChangeReasons.Owned) continue;
            foreach (var given in report.EnumerateObject().Where(static member => member.Name.StartsWith("income_")))
                m_arrived[given.Name] = m_arrived.GetValueOrDefault(given.Name) + given.Value.GetInt64();
        }
    }

    void MoveClockTo(long ms) => MoveClock(TimeSpan.FromMilliseconds(ms - Now + 1000));

    void PutOnSale(ShopOfferKind? kind, string product)
    {
        CurrentLevel.Value = 100;
        MainSequenceService.Instance.ExitInitialPhase();
        switch (kind)
        {
            case ShopOfferKind.Step:
                MoveClockTo(StepOfferService.Instance.NextWindowStartMs);
                StepOfferService.Instance.Tick();
                StepOfferService.Instance.AcknowledgeEmptyResults();
                for (int i = 0; StepOfferService.Instance.GetStepProductId(i) != product; i++)
                {
                    if (StepOfferService.Instance.GetStepKind(i) == StepOfferRewardKind.Free)
                        StepOfferService.Instance.ClaimFreeStep(i, isAutoClaim: false);
                    else StepOfferService.Instance.ClaimIAPStep(i, delivery: null);
                }

                break;
            case ShopOfferKind.Progress:
                ProgressOfferService.Instance.Tick();
                for (int i = 0; i < 6; i++) ProgressOfferService.Instance.OnLevelWon(100);
                break;
            case ShopOfferKind.PushTheTempo:
                Config.Set("push_the_tempo_config_1", """{"push_the_tempo_tiles":[{"t":0,"a":70},{"t":0,"a":70},{"t":0,"a":70}]}""");
                MoveClockTo(PushTheTempoConfig.Get(0).GetWindow(Now).NextStartMs);
                PushTheTempoService.Instance.Tick();
                PushTheTempoService.Instance.CommitFreeSpin();
                while (PushTheTempoService.Instance.GetNextSpinProductId() != product)
                    PushTheTempoService.Instance.OnSpinPurchaseGranted(null, null);
                PushTheTempoService.Instance.ClaimBankedRewards(isAutoClaim: false);
                break;
            case ShopOfferKind.Welcome:
                Config.Set("welcome_offer_config", """{"welcome_offer_min_session":1}""");
                WelcomeOfferService.Instance.Tick();
                break;
            case ShopOfferKind.OnePlusOne:
                do
                {
                    MoveClockTo(OnePlusOneOfferService.Instance.CurrentWindow.NextStartMs);
                    OnePlusOneOfferService.Instance.Tick();
                }
                while (OnePlusOneOfferService.Instance.ProductId != product);
                break;
            case ShopOfferKind.DorvoChoice:
                Config.Set("dorvo_choice_offer_enabled", true);
                DorvoChoiceOfferService.Instance.OnLevelStarted(100);
                DorvoChoiceOfferService.Instance.OnBoosterUsed();
                DorvoChoiceOfferService.Instance.TryStartFromTrigger();
                break;
            case ShopOfferKind.DynamicDorvoChoice:
                MoveClock(TimeSpan.FromHours(14));
                DynamicDorvoChoiceOfferService.Instance.TryStartNow();
                break;
        }
    }

    static IEnumerable<Reward> CardOf(ShopOfferKind? kind, string product) => kind switch
    {
        ShopOfferKind.Step => StepOfferService.Instance.Steps.Skip(StepOfferService.Instance.GetCurrentStepIndex())
            .TakeWhile(step => step.Kind == StepOfferRewardKind.Free || step.ProductId == product)
            .SelectMany(static step => Reward.ToRewards(step.Rewards)),
        ShopOfferKind.Progress =>
            ProgressOfferService.Instance.Track.BuildRewards(ProgressOfferService.Instance.GetClaimableStages()),
        ShopOfferKind.PushTheTempo => [new Reward(GameResourceType.Coin, 70)],
        ShopOfferKind.Welcome => Reward.ToRewards(WelcomeOfferService.Instance.GetOfferRewards()),
        ShopOfferKind.OnePlusOne => Reward.ToRewards(
            OnePlusOneOfferService.Instance.PaidRewards.Concat(OnePlusOneOfferService.Instance.FreeRewards)),
        ShopOfferKind.DorvoChoice => Reward.ToRewards(DorvoChoiceOfferService.Instance.Goods.RewardsFor(product)),
        ShopOfferKind.DynamicDorvoChoice => Reward.ToRewards(DynamicDorvoChoiceOfferService.Instance.Goods.RewardsFor(product)),
        _ when product == IAPService.RemoveAdsSkuFamily[0] => [new Reward(GameResourceType.NoAds, 1)],
        _ => Egos.Builtin.Find(product)?.ResolveRewards() ?? ShopProductRegistrar.RewardsOf(ShopProductRegistrar.FindRow(product)!),
    };

    void Tap(ShopOfferKind? kind, string product)
    {
        switch (kind)
        {
            case ShopOfferKind.Step: Click(Hub.StepOfferUI, "m_button"); break;
            case ShopOfferKind.Progress: Click(Hub.ProgressOfferUI, "m_buyButton"); break;
            case ShopOfferKind.PushTheTempo: Click(Hub.PushTheTempoUI, "m_spinButton"); break;
            case ShopOfferKind.Welcome: Click(Hub.WelcomeOfferUI, "m_buyButton"); break;
            case ShopOfferKind.OnePlusOne: Click(Hub.OnePlusOneOfferUI, "m_button"); break;
            case ShopOfferKind.DorvoChoice: Choose(Hub.DorvoChoiceOfferUI, DorvoChoiceOfferService.Instance.Goods, product); break;
            case ShopOfferKind.DynamicDorvoChoice:
                Choose(Hub.DynamicDorvoChoiceOfferUI, DynamicDorvoChoiceOfferService.Instance.Goods, product);
                break;
            case null when product == IAPService.RemoveAdsSkuFamily[0]: Click(Hub.RemoveAdsPopup, "m_actionButton"); break;
            default:
                var goods = Egos.Builtin.Find(product) is { } page ? new PurchaseGoods { Shown = page.RecordRewards() } : null;
                OfferPurchaseFlow.Buy(new("card", "i", product), product, null, null, OfferItems.None, null, 1, goods: goods);
                break;
        }
    }

    void Choose(FeatureScreen screen, ChoiceOfferGoods goods, string product)
    {
        screen.Show();
        RunFrames(2);
        var columns = screen.Existing!.GetAllBelow<ChoiceOfferPackageView>();
        if (goods.IsBuyAll(product)) Click(screen, "m_buyAllButton");
        else columns[goods.SlotIndexFor(product)!.Value].Button.Click();
    }

    void Click(ScreenSlot screen, string button)
    {
        screen.Show();
        RunFrames(2);
        var found = screen.Existing!.GetAllBelow<Button>().Find(each => each.Owner.Name == button && each.Interactable);
        Assert.True(found != null, $"{button} can't be tapped");
        found!.Click();
    }
}
