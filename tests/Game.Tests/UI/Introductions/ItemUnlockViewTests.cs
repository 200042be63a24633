using Core.UI;
using Engine.Assets;

namespace Game.Tests.UI;

public sealed class ItemUnlockViewTests : CanvasTest
{
    static int LastDebut =>
        Assets.Load<ObstacleTutorialConfig>("features/introductions/Introductions").Entries.Max(entry => entry.Level);

    static int Coins => Variable.Get<IntVariable>("Int_Coin").Value;

    [Theory]
    [InlineData(2, "1/1", "Unlocked!")]
    [InlineData(12, "1/3", "in 2 levels")]
    [InlineData(13, "2/3", "in 1 level")]
    public void The_bar_runs_from_one_new_toy_to_the_next(int level, string fraction, string remaining)
    {
        var view = ShowAt(level);
        Assert.Equal((fraction, remaining), (TextOf(view, "Fraction"), TextOf(view, "Remaining")));
    }

    [Fact]
    public void After_the_last_toy_every_twentieth_level_pays_once()
    {
        Assert.Equal(("15/20", 1000), (TextOf(ShowAt(LastDebut + 15), "Fraction"), Coins));
        Assert.Equal(("20/20", 1100), (TextOf(ShowAt(LastDebut + 20), "Fraction"), Coins));
        ShowAt(LastDebut + 20);
        Assert.Equal(1100, Coins);
        Assert.Single(TakeProblems());
        ShowAt(LastDebut + 40);
        Assert.Equal(1200, Coins);
    }

    ItemUnlockView ShowAt(int level)
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = level;
        var view = Place<ItemUnlockView>("features/introductions/ItemUnlock");
        view.UpdateItemUnlockProgress();
        return view;
    }
}
