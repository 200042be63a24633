using System.Reflection;
using Core.Boosters;
using Core.Shop.Data;
using Driver;
using Engine.Content;

namespace Game.Tests.Features;

public sealed class FeatureTests : GameTest
{
    [Theory]
    [InlineData(true, "DailyReward", "DailyTask", "DartNight", "OnePlusOne", "ProgressOffer", "PushTheTempo", "StepOffer", "WelcomeBack",
        "WelcomeOffer")]
    [InlineData(false, "BrumoLeague", "DorvoChoiceOffer", "InviteFriends", "Leaderboard", "LevelRewardMultiplier", "LevelSuccessX2",
        "PowerPlay", "RoadRunner", "SaveProgress", "WatchAndWinOffer", "WellDone")]
    public void Without_remote_or_shipped_values_a_feature_is(bool isOn, params string[] features)
    {
        foreach (var shipped in ConfigDefaultsService.Instance.Features.SelectMany(static feature => feature.Entries))
            Config.Delete(shipped.Key);
        Assert.All(features, name => Assert.Equal(isOn, GameTypes.All.Single(type => type.FullName == name + "Feature")
            .GetProperty("Enabled", BindingFlags.Public | BindingFlags.Static)!.GetValue(null)));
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
