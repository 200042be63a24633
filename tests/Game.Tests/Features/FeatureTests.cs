using System.Reflection;
using Core.Boosters;
using Core.Shop.Data;
using Engine.Content;

namespace Game.Tests.Features;

public sealed class FeatureTests : GameTest
{
    [Fact]
    public void Without_remote_or_shipped_values_a_part_of_the_features_is_on()
    {
        foreach (var shipped in ConfigDefaultsService.Instance.Features.SelectMany(static feature => feature.Entries))
            Config.Delete(shipped.Key);
        var isOn = typeof(DartNightFeature).Assembly.GetTypes()
            .Where(static type => type.Namespace == null && type.Name.EndsWith("Feature"))
            .Where(static type => (bool)type.GetProperty("Enabled", BindingFlags.Public | BindingFlags.Static)!.GetValue(null)!)
            .Select(static type => type.Name).Order();
        Assert.Equal(
            [
                "DailyRewardFeature", "DailyTaskFeature", "DartNightFeature", "OnePlusOneFeature",
                "ProgressOfferFeature", "PushTheTempoFeature", "StepOfferFeature", "WelcomeBackFeature", "WelcomeOfferFeature",
            ],
            isOn);
    }

    [Theory]
    [InlineData(false, LevelDifficulty.Hard, 50, 15)]
    [InlineData(false, LevelDifficulty.SuperHard, 75, 15)]
    [InlineData(true, LevelDifficulty.Normal, 25, 15)]
    [InlineData(true, LevelDifficulty.Hard, 75, 45)]
    [InlineData(true, LevelDifficulty.SuperHard, 125, 75)]
    public void Hard_levels_pay_more(bool isMultiplied, LevelDifficulty difficulty, int coins, int coinsWithoutConfig)
    {
        Config.Set("ab_levelreward_multiplier_enabled", isMultiplied);
        Assert.Equal(coins, LevelRewardMultiplierFeature.GetReward(Assets.Load<LevelRewardConfig>("LevelRewardConfig"), difficulty));
        Assert.Equal(coinsWithoutConfig, LevelRewardMultiplierFeature.GetReward(null, difficulty));
    }

    [Theory]
    [InlineData("", GameResourceType.BigBall)]
    [InlineData("ab_boosterad_fairydust_rocket_enabled", GameResourceType.Piercing, GameResourceType.FairyDust)]
    [InlineData("ab_boosterad_forall_enabled", GameResourceType.BigBall, GameResourceType.Piercing, GameResourceType.FairyDust,
        GameResourceType.InfiniteMoves)]
    public void Ads_refill_the_boosters_that_the_switches_name(string key, params GameResourceType[] allowed)
    {
        if (key != "") Config.Set(key, true);
        GameResourceType[] types =
            [GameResourceType.BigBall, GameResourceType.Piercing, GameResourceType.FairyDust, GameResourceType.InfiniteMoves];
        Assert.Equal(
            allowed, types.Where(static type => BoosterAdForAllFeature.AdAllowedFor(new TestBooster(type, isPreLevel: false))));
        Assert.False(BoosterAdForAllFeature.AdAllowedFor(new TestBooster(GameResourceType.BigBall, isPreLevel: true)));
    }

    [Theory]
    [InlineData("null", false, true, 0)]
    [InlineData(" ", false, true, 0)]
    [InlineData("{", false, true, 1)]
    [InlineData("""{"enabled": true, "APPLE": false}""", true, false, 0)]
    public void The_document_on_kept_progress_falls_back_to_defaults(string json, bool enabled, bool apple, int problems)
    {
        Config.Set("save_progress_config", json);
        Assert.Equal((enabled, apple, true),
            (SaveProgressFeature.Enabled, SaveProgressFeature.AppleEnabled, SaveProgressFeature.GoogleEnabled));
        Assert.Equal(problems, TakeProblems().Length);
    }

    sealed class TestBooster : Booster
    {
        readonly bool m_isPreLevel;

        public TestBooster(GameResourceType type, bool isPreLevel) => (ResourceType, m_isPreLevel) = (type, isPreLevel);

        public override bool IsPreLevel => m_isPreLevel;
    }
}
