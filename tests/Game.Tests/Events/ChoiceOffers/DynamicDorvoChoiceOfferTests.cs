using Core.LiveOps.ChoiceOffers;
using Core.LiveOps.DynamicDorvoChoiceOffer;
using static Core.LiveOps.DynamicDorvoChoiceOffer.DynamicDorvoChoiceOfferModel;
using SkinConfig = Core.LiveOps.DynamicDorvoChoiceOffer.DynamicDorvoChoiceOfferConfig;

namespace Game.Tests.Events;

public sealed class DynamicDorvoChoiceOfferTests : LiveOpsTest
{
    const long HourMs = 3_600_000, TuesdayMs = 1_704_153_600_000;

    /// <summary>From Tuesday, 00:00.</summary>
    public DynamicDorvoChoiceOfferTests()
    {
        Level = 91;
        MoveClock(TimeSpan.FromHours(14));
        PassFirstLevelOfLaunch();
    }

    static DynamicDorvoChoiceOfferService Offer => DynamicDorvoChoiceOfferService.Instance;

    [Fact]
    public void What_we_ship_gives_no_warning() => Offer.Validate();

    [Theory]
    [InlineData(90, 0, false)]
    [InlineData(91, 7 * 24 * 60 - 1, false)]    // a minute before the next window
    [InlineData(91, 0, true)]
    [InlineData(91, 46 * 60 + 59, true)]
    [InlineData(91, 47 * 60 + 1, false)]    // a whole hour no longer fits
    public void An_offer_starts_where_all_of_it_fits_into_the_window(int level, int minutes, bool starts)
    {
        Level = level;
        MoveClock(TimeSpan.FromMinutes(minutes));
        Assert.Equal(starts, Offer.TryStartNow());
    }

    [Fact]
    public void Two_purchases_close_the_window_until_the_next_week()
    {
        Buy();
        Buy();
        Assert.False(Offer.TryStartNow());
        Assert.EndsWith("window cap reached (2/2 bought)", Offer.DebugStatus);
        MoveClock(TimeSpan.FromDays(7));
        Buy();
        Assert.True(Offer.TryStartNow());

        void Buy()
        {
            Assert.True(Offer.TryStartNow());
            Offer.DebugSimulatePurchase("cart1");
            Offer.ConsumeReveal();
            QuitAndStart(TimeSpan.FromHours(6));
            PassFirstLevelOfLaunch();
        }
    }

    [Fact]
    public void A_purchase_without_an_offer_is_paid_from_the_settings()
    {
        int before = Coins;
        Offer.DebugSimulatePurchase("cartall");
        Assert.Equal(before + CoinsIn(SkinConfig.GetGoods("ice_cream").RewardsFor("cartall")), Coins);
    }

    [Theory]
    [InlineData("cartall", false, true)]
    [InlineData("other", false, false)]
    [InlineData("other", true, false)]
    public void An_offer_whose_skin_is_gone_is_adopted_or_makes_room(string buyAll, bool isBought, bool isAdopted)
    {
        var state = new DynamicDorvoChoiceOfferState { VariantId = "gone" };
        state.Start("ddco_1", TimeUtility.UnixMilliseconds, HourMs, Offer.Goods with { BuyAllProductId = buyAll }, 91);
        if (isBought) state.RecordPurchase(state.StartMs, "cart1", cooldownMs: 0);
        Config.Set(Offer.Kind.StateKey, LenientJson.Write(state));
        QuitAndStart();
        Assert.Equal((isAdopted, "ice_cream", false), (Offer.HasEvent, Offer.VariantId, Offer.IsCoolingDown));
        Assert.Equal(isAdopted ? 0 : 1, TakeProblems().Length);
    }

    [Fact]
    public void A_remote_block_is_clamped_and_the_asset_fills_its_gaps()
    {
        int shipped = CoinsIn(SkinConfig.FindRewardsForProduct("cart1"));
        SetBlocks("""
            " ICE_cream ": {"duration_minutes": 0, "window_start_day": -1, "window_hours": 500, "buy_all_discount_percent": 150,
                "packages": [null], "ab_key": "ab_cart"}
            """);
        const string Id = "ice_cream";
        Assert.Equal((1, DayOfWeek.Saturday, 168, 99, 91), (SkinConfig.DurationMinutes(Id), SkinConfig.WindowStartDay(Id),
            SkinConfig.WindowHours(Id), SkinConfig.BuyAllDiscountPercent(Id), SkinConfig.SkinUnlockLevel(Id)));
        Assert.Equal(shipped, CoinsIn(SkinConfig.FindRewardsForProduct("cart1")));
        Assert.False(Offer.TryStartNow());
        Config.Set("ab_cart", true);
        Assert.True(Offer.TryStartNow());
    }

    [Fact]
    public void Mistakes_of_a_skin_are_named()
    {
        Offer.Variants.Add(new() { Id = "winter", FeatureKey = "winter" });
        SetBlocks("""
            "winter": {"window_start_day": 3, "window_hours": 1, "duration_minutes": 90}, "lost": {}
            """);
        Offer.Validate();
        string[] expected =
            ["longer than its sale window", "skin 'lost'", "ButtonRef", "CanvasRef", "ResultsRef", "has no row",
                "'winter' overlap"];
        var problems = TakeProblems();
        Assert.Equal(expected.Length, problems.Length);
        Assert.All(expected.Zip(problems), static pair => Assert.Contains(pair.First, pair.Second));
    }

    [Fact]
    public void What_the_button_asks_every_frame_allocates_nothing()
    {
        static bool Ask()
        {
            Offer.Tick();
            return Offer.IsFeatureEnabled && Offer.IsUnlocked && Offer.IsCurrentSkinReady;
        }

        SetBlocks(""" "ice_cream": {} """);
        Assert.True(Ask());
        Assert.Equal(0, Allocations.Of(() => Ask()));
    }

    [Theory]
    [InlineData(10, 0, 0)]
    [InlineData(-12, 0, 0)]
    [InlineData(48, 0, 168)]
    [InlineData(-2, 3, -3)]    // already Tuesday on the device's clock
    [InlineData(-60 * 52 * 168, 0, -60 * 52 * 168)]    // before 1970
    public void The_window_is_the_open_one_or_the_next(int hours, int offsetHours, int startHours) => Assert.Equal(
        new(TuesdayMs + startHours * HourMs, TuesdayMs + (startHours + 48) * HourMs),
        new ScheduleEntry("", DayOfWeek.Tuesday, 0, 48 * HourMs, offsetHours * HourMs).WindowAt(TuesdayMs + hours * HourMs));

    [Theory]
    [InlineData(-1, "tuesday")]
    [InlineData(30, "tuesday")]    // both are open
    [InlineData(50, "wednesday")]
    [InlineData(80, "tuesday")]
    public void The_skin_is_the_first_that_opened_or_will_open(int hours, string skin) => Assert.Equal(skin, ScheduledVariant(
        TuesdayMs + hours * HourMs,
        [new("wednesday", DayOfWeek.Wednesday, 0, 48 * HourMs, 0), new("tuesday", DayOfWeek.Tuesday, 0, 48 * HourMs, 0)]));

    [Theory]
    [InlineData(DayOfWeek.Saturday, 23, 2, true)]
    [InlineData(DayOfWeek.Saturday, 0, 24, false)]
    [InlineData(DayOfWeek.Sunday, 1, 167, false)]
    public void Windows_overlap_across_the_end_of_the_week(DayOfWeek day, int hour, int hours, bool overlaps) =>
        Assert.Equal(overlaps, WindowsOverlap(new("", day, hour, hours * HourMs, 0), new("", DayOfWeek.Sunday, 0, HourMs, 0)));

    [Theory]
    [InlineData(9.99, 20, 4.99, 20, 11.99)]
    [InlineData(299, 25, 200, 25, 374)]
    [InlineData(4.99, 0, 1.99, 0, 0)]
    [InlineData(4.99, 0, 0, 0, 0)] // the store names no price for the packages
    [InlineData(4.99, 50, 1.99, 20, 5.97)]
    [InlineData(4.99, 20, 0.99, 0, 0)]
    public void Buy_All_is_never_said_to_be_worth_more_than_its_packages(
        decimal all, int claimed, decimal each, int percent, decimal oldPrice) =>
        Assert.Equal((percent, oldPrice),
            DynamicDorvoChoiceOfferPriceFormatter.Claim(new ChoiceOfferPrices([each, each, each], all), claimed));

    static void SetBlocks(string blocks) =>
        Config.Set(SkinConfig.Bundle.Key, "{\"dynamic_dorvo_choice_offer_variants\": {" + blocks + "}}");
}
