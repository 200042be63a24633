using Engine.UI;

namespace Game.Tests.UI;

public sealed class LevelPlateTests : CanvasTest
{
    [Fact]
    public void The_coin_counter_takes_the_place_of_the_plate_and_gives_it_back()
    {
        var plate = Place<CanvasGroup>("features/hud/LevelPlate");
        var wallet = Place<Rect>("ui/Wallet");
        RunSeconds(0.3);
        Assert.Equal(0, plate.Alpha);

        wallet.Owner.SetActive(false);
        RunSeconds(0.3);
        Assert.Equal(1, plate.Alpha);
    }
}
