using Core.Gameplay;
using Core.UI;
using Engine.Content;
using Engine.UI;

namespace Game.Tests.UI;

public sealed class IntroductionTests : HubTest
{
    static IReadOnlyList<ObstacleTutorialConfig.Entry> Entries =>
        Assets.Load<ObstacleTutorialConfig>("features/introductions/Introductions").Entries;

    [Fact]
    public void Everything_is_introduced_on_the_first_level_that_holds_it()
    {
        var debuts = new Dictionary<string, int>();
        int last = Math.Min(Entries.Max(entry => entry.Level), LevelSource.CountLevels("beach"));
        for (int number = 1; number <= last; number++)
        {
            var level = Build(LevelLoaderService.LoadData("beach", number)!);
            foreach (var subject in TutorialSubjects.PresentIn(level)) debuts.TryAdd(subject, number);
            level.Owner.Destroy();
        }

        Assert.Equal(
            Entries.Where(entry => entry.Level <= last).Select(entry => $"{entry.Subject} {entry.Level}").Order(),
            debuts.Select(debut => $"{debut.Key} {debut.Value}").Order());
        Assert.All(Enum.GetNames<TutorialSubject>()[1..], subject => Assert.Contains(Entries, entry => entry.Subject == subject));
    }

    [Fact]
    public void The_newest_unseen_toy_is_introduced_one_on_a_level_and_each_once()
    {
        var level = Build(new LevelData { Entities = [new() { Id = "Can_2" }, new() { Id = "Tnt_2" }, new() { Id = "Ice_2" }] });
        int[] played = [3, 30, 30, 31, 32];
        Assert.Equal([null, "Ice Cubes", null, "TNT", null], played.Select(number => TitleShownOn(number, level)));

        ObstacleTutorialController.ResetAllSeen();
        Assert.Equal("Ice Cubes", TitleShownOn(30, level));
    }

    static Level Build(LevelData data) =>
        LevelSerializer.Build(data, new SceneObject("Spawn"), Assets.Load<EntityDatabase>("EntityDatabase"), out _)!;

    /// <summary>The level has to go on also when the popup is taken away from outside.</summary>
    static string? TitleShownOn(int number, Level level)
    {
        bool goesOn = false;
        ObstacleTutorialController.Instance!.MaybeShowForLevel(number, level).ContinueWith(() => goesOn = true);
        RunFrames(60);
        string? title = Hub.IntroductionUI.IsShown ? Hub.IntroductionUI.Existing!.FindBelow("Title")!.Get<Text>()!.Value : null;
        Assert.Equal(title == null, goesOn);
        Hub.CloseAllPopups();
        RunFrames(2);
        Assert.True(goesOn);
        return title;
    }
}
