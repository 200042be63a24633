using Engine.UI;

namespace Game.Tests.UI;

public sealed class LevelPlateTests : CanvasTest
{
    [Fact]
    public void The_plate_makes_way_for_the_coin_counter_but_not_for_a_faded_one()
    {
        var plate = Place<CanvasGroup>("features/hud/LevelPlate");
        var wallet = Place<Rect>("ui/Wallet").Owner;
        RunSeconds(0.3);
        Assert.Equal(0, plate.Alpha);

        var fade = wallet.Add<CanvasGroup>();
        fade.Alpha = 0;
        RunSeconds(0.3);
        Assert.Equal(1, plate.Alpha);

        fade.Alpha = 1;
        RunSeconds(0.3);
        wallet.SetActive(false);
        RunSeconds(0.3);
        Assert.Equal(1, plate.Alpha);
    }
}
