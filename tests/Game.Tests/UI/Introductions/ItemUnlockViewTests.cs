using Core.Gameplay;
using Core.UI;
using Engine.Content;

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

    [Theory]
    [InlineData(15, "15/20", 0)]
    [InlineData(20, "20/20", 100)]
    [InlineData(40, "20/20", 100)]
    public void After_the_last_toy_every_twentieth_win_pays_before_it_is_shown(int levels, string fraction, int coins)
    {
        int before = Coins;
        var win = WinLevel(LastDebut + levels - 1);
        Assert.Equal(before + win.Coins + coins, Coins);
        Assert.Equal((fraction, before + win.Coins + coins), (TextOf(ShowAt(LastDebut + levels), "Fraction"), Coins));
    }

    ItemUnlockView ShowAt(int level)
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = level;
        var view = Place<ItemUnlockView>("features/introductions/ItemUnlock");
        view.UpdateItemUnlockProgress();
        return view;
    }
}
