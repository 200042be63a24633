using Core.Gameplay;
using Engine.Content;
using Engine.Loop;

namespace Game.Tests.UI;

/// <summary>A file of the game is damaged on the disk. That must leave nobody in a level without a way on.</summary>
public sealed class DamagedScreenTests : LosingTest
{
    public override void Dispose()
    {
        Assert.NotEmpty(TakeProblems());
        base.Dispose();
    }

    [Theory]
    [InlineData("LevelSuccessLogo")]
    [InlineData("LevelSuccess")]
    public void A_win_leads_on_without_its_screen(string screen)
    {
        Damage($"features/level-success/{screen}");
        StartLevel();
        Level.DebugForceSuccess();
        RunSeconds(5);
        if (Hub.LevelSuccessUI.IsShown) Hub.OnSuccessContinueClicked();
        RunSeconds(2);
        Assert.True(Hub.PlayPopup.IsShown);
    }

    [Fact]
    public void A_loss_leads_to_the_menu_without_its_screens()
    {
        Damage("features/add-moves/AddMoves", "features/try-again/TryAgain");
        StartLevel();
        while (Level.MovesRemaining > 0) Level.NotifyMoveUsed(freeShot: false);
        RunSeconds(5);
        Assert.Equal((true, 4), (Hub.MainUI.IsActive, Lives.Value));
    }

    [Fact]
    public void Without_any_level_to_play_the_menu_stays()
    {
        Damage("levels/Spare");
        LevelCollectionService.Collection = "test_none";
        Hub.StartLevel(isFromLevel: false, showLoadingScreen: false);
        RunSeconds(1);
        Assert.Equal((true, false), (Hub.MainUI.IsActive, Hub.GameplayUI.IsActive));
    }

    [Fact]
    public void The_other_kinds_of_toys_are_still_known()
    {
        Damage("toy-kinds/Can");
        Assert.Equal((true, false), (ToyKind.Of(ObstacleType.Can) == null, ToyKind.Of(ObstacleType.Box) == null));
    }

    void Damage(params string[] paths)
    {
        foreach (string path in paths)
        {
            string file = PathOf($"damaged/{path}.xml");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, "<Object");
        }

        ContentFiles.AddFolder(App.ContentFolder);
        App.ContentFolder = PathOf("damaged");
    }
}
