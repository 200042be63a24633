using System.Numerics;
using Core.Gameplay;

namespace Game.Tests.World.Levels;

public sealed class LevelDocumentTests : LevelTest
{
    [Fact]
    public void An_empty_document_is_a_level_with_nothing_in_it()
    {
        var data = LevelSerializer.Deserialize("{}")!;
        Assert.Equal((1, 20, 0, -1, LevelDifficulty.Normal),
            (data.Version, data.MoveCount, data.AndroidMoveCount, data.BackgroundIndex, data.Difficulty));
        Assert.Empty(data.Entities!);
    }

    [Fact]
    public void A_document_is_written_as_it_was_read()
    {
        const string Text = """
            {"Version":1,"MoveCount":12,"Difficulty":2,"BackgroundIndex":-1,"Arena":3,"Entities":[{"Id":"Box_2","Position":{"x":1.5,"y":2,"z":0},"Rotation":{"x":0,"y":0,"z":0,"w":1},"Custom":{"uid":"ab12"},"Stage":2}]}
            """;
        Assert.Equal(Text, LevelSerializer.Serialize(LevelSerializer.Deserialize(Text)!));
    }

    [Fact]
    public void Places_forgive_what_is_missing()
    {
        var entity = LevelSerializer.Deserialize("""
            {"moveCount": 3, "Entities": [{"Position": {"y": 2, "x": "a", "more": [1, {"x": 9}]}, "Rotation": {"x": 0}, "Scale": 4}]}
            """)!.Entities![0]!;
        Assert.Equal((new Vector3(0, 2, 0), Quaternion.Identity, Vector3.Zero), (entity.Position, entity.Rotation, entity.Scale));
    }

    [Theory]
    [InlineData("""{"MoveCount": "20"}""")]
    [InlineData("""{"Difficulty": "Hard"}""")]
    [InlineData("""{"Entities": [{"Id": 5}]}""")]
    [InlineData("""{"Entities": [{"Custom": 5}]}""")]
    [InlineData("""{"Entities": [{"Id": "Box""")] // cut off
    [InlineData("[1]")]
    public void A_wrong_document_is_refused_in_one_line(string text)
    {
        Assert.Null(LevelSerializer.Deserialize(text));
        Assert.StartsWith("[LevelSerializer] Deserialize failed: ", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_document_nested_without_end_is_refused()
    {
        Assert.Null(
            LevelSerializer.Deserialize("""{"Entities": [{"Custom": """ + string.Concat(Enumerable.Repeat("{\"a\":", 100_000))));
        Assert.Single(TakeProblems());
    }
}
