namespace Game.Tests.Content;

public sealed class ShippedServicesTests : GameTest
{
    [Fact]
    public void The_experiments_of_features_are_started() => Assert.True(LocalABService.HasInstance);
}
