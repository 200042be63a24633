using Core.Gameplay;
using Engine.Device;

namespace Game.Tests.Gameplay.Attempts;

/// <summary>A downloaded pack passes all checks, and yet its level can't be played.</summary>
public sealed class HostileLevelTests : AttemptTest
{
    [Theory]
    [InlineData("""{"Entities": [{"Id": "Can_2"}, {"Id": "Bomb_99"}]}""")]
    [InlineData("""{"Entities": [{"Id": "Can_2", "Custom": {"uid": "a", "uid": "b"}}]}""")]
    [InlineData("""{"Entities": [{"Id": "Table_Rect"}]}""")] // nothing to knock off
    [InlineData("""{"Entities": [{"Id": "Can_2"}""")]
    [InlineData("""{"Entities": [{"Id": "Can_2", "Stage": 3}]}""")] // nor in the first stages
    [InlineData("""{"MoveCount": 0, "Entities": [{"Id": "Can_2"}]}""")]
    [InlineData("""{"MoveCount": -3, "Entities": [{"Id": "Can_2"}]}""")]
    [InlineData("")]
    [InlineData("""{"Entities": [{"Id": "Can_2"}]}""", "")] // names no collection
    [InlineData("""{"Entities": [{"Id": "Can_2"}]}""", "sea")] // names one that isn't there
    [InlineData("""{"Entities": [{"Id": "Can_2"}]}""", "../current/beach")]
    public void Is_refused_and_the_games_own_level_is_played(string document, string collection = "beach")
    {
        string pack = PathOf("levels/current");
        Directory.CreateDirectory(Path.Combine(pack, "beach"));
        File.WriteAllText(Path.Combine(pack, "main.txt"), collection);
        File.WriteAllText(Path.Combine(pack, ".committed"), "abc");
        File.WriteAllText(Path.Combine(pack, "beach", "00001.json"), document);
        LevelSource.Adopt(pack);

        Scenes.Load("Gameplay", SceneLoadMode.Alone);
        RunFrames(2);
        Load(1);
        Assert.False(LevelSource.IsRemote);
        Assert.Equal(AttemptState.Playing, Controller.State);
        Assert.Equal("abc", Preferences.GetText("rlp_quarantined_sha"));
        Assert.Contains(TakeProblems(), static line => line.Contains("quarantined"));
        Assert.Single(Scenes.FindComponents<Level>());
    }
}
