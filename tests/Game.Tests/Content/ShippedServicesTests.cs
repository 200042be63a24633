using Engine.Content;

namespace Game.Tests.Content;

public sealed class ShippedServicesTests : GameTest
{
    [Fact]
    public void The_experiments_of_features_are_started() => Assert.True(LocalABService.HasInstance);

    [Theory]
    [InlineData("Int_Coin", "-5", 0)]
    [InlineData("Int_LivesCount", "-1", 0)]
    [InlineData("Int_CurrentLevel", "-3", 1)]
    [InlineData("Float_GlobalMusicVolume", "NaN", 1)]
    public void A_saved_value_that_cannot_be_is_repaired(string name, string saved, float expected)
    {
        Config.Set(name, saved, Assets.Load<Variable>("variables/" + name).IsSynced ? ConfigFlags.Synced : ConfigFlags.Default);
        QuitAndStart();
        Assert.Equal(expected, Convert.ToSingle(Assets.Load<Variable>("variables/" + name).GetValueAsObject()));
    }
}
