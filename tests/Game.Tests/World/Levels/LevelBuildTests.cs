using System.Numerics;
using Core.Gameplay;

namespace Game.Tests.World.Levels;

public sealed class LevelBuildTests : LevelTest
{
    [Fact]
    public void Entities_stand_in_their_stages_and_only_the_first_is_switched_on()
    {
        var level =
            Build("""
                {"Id": "Box", "Stage": 3}, {"Id": "Box"}, {"Id": "Box", "Stage": 3}, {"Id": "Blocker", "Stage": -1}, null,
                  {"Id": ""}
                """,
                out bool isComplete);
        Assert.True(isComplete);
        Assert.Equal(["Stage_1:1", "Stage_2:0", "Stage_3:2", "Blocker:0"],
            level.Owner.Children.ToArray().Select(static o => $"{o.Name}:{o.ChildCount}"));
        Assert.Equal([true, false, false], Enumerable.Range(0, 3).Select(i => level.StageRoot(i).IsActive));
        Assert.Equal([1, 0, 2], Enumerable.Range(0, 3).Select(i => Level.CountObstacles(level.StageRoot(i))));
        Assert.True(Level.IsFixed(level.Owner.Child(3)));
    }

    [Fact]
    public void A_rotation_of_all_zeros_is_none()
    {
        var level = Build("""{"Id": "Box", "Rotation": {"x": 0, "y": 0, "z": 0, "w": 0}}""", out _);
        Assert.Equal(1, level.Owner.Child(0).Up.Y, 1e-4f);
    }

    [Fact]
    public void A_level_of_one_stage_is_its_own_stage()
    {
        var level = Build("""{"Id": "Box", "Stage": 1}, {"Id": "Blocker", "Stage": -1}""", out _);
        Assert.Equal((1, false, level.Owner), (level.StageCount, level.IsMultiStage, level.StageRoot(5)));
        Assert.False(level.IsFixedEntity(level.Owner.Child(1)));
    }

    [Fact]
    public void An_unknown_entity_is_left_out_and_said()
    {
        var level = Build("""{"Id": "Boxx"}, {"Id": "Box"}""", out bool isComplete);
        Assert.False(isComplete);
        Assert.Equal(1, level.Owner.ChildCount);
        Assert.Equal(["[LevelSerializer] Unknown entity id 'Boxx', skipping"], TakeProblems());
    }

    [Fact]
    public void One_whose_file_is_damaged_is_left_out_as_well()
    {
        UseTemplates("Blocker", "Box");
        Write("toys/Blocker.xml", "<Object");
        Database.WarmUpColliders();
        var level = LevelSerializer.Build(
            LevelSerializer.Deserialize("""{"Entities": [{"Id": "Blocker"}, {"Id": "Box"}]}"""), Spawn, Database, out bool isComplete)!;
        Assert.Equal((false, 1), (isComplete, level.Owner.ChildCount));
        Assert.Equal(2, TakeProblems().Length);
    }

    [Theory]
    [InlineData("", "Table_Rect")]
    [InlineData("\"Difficulty\": 1,", "Table_Rect_Hard")]
    [InlineData("\"Difficulty\": 2,", "Table_Rect")] // there is no such skin
    [InlineData("\"Difficulty\": 2, \"Arena\": 2,", "Table_Rect_Hard")] // the sea is a hard arena
    public void Tables_wear_the_skin_of_the_arena(string header, string template)
    {
        var level = Build("""{"Id": "Table_Rect"}""", out _, header);
        Assert.Equal(template, level.Owner.Child(0).Name);
    }

    [Fact]
    public void Of_two_entities_with_one_id_the_first_keeps_it()
    {
        Build("""{"Id": "Box", "Custom": {"uid": "a"}}, {"Id": "Box", "Custom": {"uid": "a"}}""", out _);
        Assert.Contains("Duplicate instance id 'a'", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_level_that_fails_on_its_way_leaves_nothing_behind()
    {
        UseTemplates("Box");
        var data = LevelSerializer.Deserialize("""{"Entities": [{"Id": "Box"}, {"Id": "Box", "Custom": {"uid": "a", "uid": "b"}}]}""");
        Assert.Throws<ArgumentException>(() => LevelSerializer.Build(data, Spawn, Database, out _));
        Assert.Equal(0, Spawn.ChildCount);
    }

    [Fact]
    public void Held_toys_ride_their_table_until_they_are_let_go()
    {
        var level = Build("""{"Id": "Table_Rect"}, {"Id": "Box", "Position": {"x": 0, "y": 1, "z": 0}}""", out _,
            "\"StabilizeOnSpawn\": true,");
        var (table, box) =
            (level.Owner.Child(0).Get<Engine.Dynamics.Rigidbody>()!, level.Owner.Child(1).Get<Engine.Dynamics.Rigidbody>()!);
        table.IsKinematic = true;
        Assert.True(box.IsKinematic);
        for (int i = 0; i < 20; i++)
        {
            table.MoveTo(new Vector3(i * 0.1f, 0, 0));
            Engine.Loop.FrameLoop.RunFrame(0.02);
        }

        Assert.InRange(box.Position.X, 1.5f, 2);
        level.ReleaseSpawnStabilization();
        Assert.False(box.IsKinematic);
        Assert.True(table.IsKinematic);
    }

    Level Build(string entities, out bool isComplete, string header = "")
    {
        UseTemplates("Box", "Blocker", "Table_Rect", "Table_Rect_Hard");
        foreach (var template in Database.All) template.Owner.Layer = Layers.Find(template is Table ? "LevelPlatform" : "Obstacle");
        return LevelSerializer.Build(
            LevelSerializer.Deserialize($$"""{{{header}} "Entities": [{{entities}}]}"""), Spawn, Database, out isComplete)!;
    }
}
