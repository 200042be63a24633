using System.Numerics;
using Core.Economy;
using Core.Events;
using Core.Gameplay;
using Core.Shop.Data;
using Engine.Drawing;
using Engine.Dynamics;

namespace Game.Tests.World.Tables;

public sealed class MovingTableTests : AttemptTest
{
    [Theory]
    [InlineData("""{"w": 6, "moveX": {"min": -4, "max": 4, "speed": 4}}""")]
    [InlineData("""{"w": 6, "moveY": {"min": 0, "max": 3, "speed": 3}}""")]
    [InlineData("""{"w": 6, "rotate": true, "rotAxis": {"x": 0, "y": 1, "z": 0}, "rotSpeed": 60}""")]
    public void Towers_ride_along(string motion)
    {
        PlayTower(motion);
        var table = Scenes.FindComponent<Table>()!;
        var toys = Toys;
        var places = Array.ConvertAll(toys, toy => PlaceOn(table, toy));
        float farthest = 0;
        for (int i = 0; i < 60 * 10; i++)
        {
            RunFrames(1);
            farthest = MathF.Max(farthest, MathF.Max(table.LinearVelocity.Length(), table.AngularVelocity.Length()));
        }

        Assert.True(farthest > 1, "the table stands still");
        for (int i = 0; i < toys.Length; i++)
            Assert.True(Vector3.Distance(places[i], PlaceOn(table, toys[i])) < 0.05f, $"{toys[i]} slid");
    }

    /// <summary>Nothing falls asleep there, so it would sway, or creep, until it falls.</summary>
    [Fact]
    public void A_high_column_on_a_turning_table_stands_until_it_is_hit()
    {
        Turn(string.Join(", ", Enumerable.Range(0, 11).Select(static i => Toy("Can_1", 0, i))));
        var table = Scenes.FindComponent<Table>()!;
        var top = Toys.MaxBy(static toy => toy.Body!.Position.Y)!;
        RunSeconds(10);
        var place = PlaceOn(table, top);
        RunSeconds(60);
        Assert.Equal(0, Vector3.Distance(place, PlaceOn(table, top)), 0.02f);
        top.Body!.AddForce(new Vector3(8, 0, 0), ForceMode.VelocityChange);
        RunSeconds(2);
        Assert.Equal(10, Controller.LevelObstaclesLeft);
    }

    [Fact]
    public void What_rests_on_a_turning_table_tips_as_soon_as_it_loses_its_support()
    {
        Turn($"{Toy("Box_1", 1, 0)}, {Toy("Box_1", -0.6, 0)}, {Toy("Beam_4", 0, 1)}");
        RunSeconds(3);
        var beam = Toys.Single(static toy => toy.Owner.Name.StartsWith("Beam", StringComparison.Ordinal));
        float height = beam.Body!.Position.Y;
        Toys.First(toy => toy != beam).Owner.Destroy();
        RunSeconds(1);
        Assert.True(beam.Body.Position.Y < height - 0.1f, "it hangs in the air");
    }

    /// <summary>Another ball that touches the toy and leaves again doesn't change that.</summary>
    /// <param name="isAsked">The ball fades away while the player decides about more.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_rests_on_a_ball_on_a_turning_table_tips_when_the_ball_is_gone(bool isAsked)
    {
        Turn($"{Toy("Box_1", 1, 0)}, {Toy("Box_1", -1, 0)}, {Toy("Beam_4", 0, 1)}");
        var beam = Toys.Single(static toy => toy.Owner.Name.StartsWith("Beam", StringComparison.Ordinal));
        var box = Toys.First(toy => toy != beam);
        var first = AddBall(box.Owner.Position);
        box.Owner.Destroy();
        RunSeconds(0.2);
        var second = AddBall(beam.Owner.Position + new Vector3(0, 0.95f, 0));
        RunSeconds(0.1);
        second.Position = new Vector3(30, 30, 0);
        RunSeconds(1.5);
        float height = beam.Body!.Position.Y;
        var mode = Physics.Mode;
        if (isAsked) Physics.Mode = PhysicsMode.Script;
        first.Destroy();
        RunSeconds(1);
        Physics.Mode = mode;
        RunSeconds(1);
        Assert.True(beam.Body.Position.Y < height - 0.1f, "it hangs in the air");
    }

    [Fact]
    public void A_tower_topples_as_its_table_tilts()
    {
        PlayTower("""{"w": 6, "rotate": true, "rotAxis": {"x": 0, "y": 0, "z": 1}, "rotSpeed": 10}""");
        var table = Scenes.FindComponent<Table>()!;
        var top = Toys.MaxBy(static toy => toy.Body!.Position.Y)!;
        var place = PlaceOn(table, top);
        RunSeconds(3);
        Assert.True(Vector3.Distance(place, PlaceOn(table, top)) > 2, "it sticks to the table");
    }

    [Fact]
    public void A_magnet_that_rests_on_a_turning_table_follows_another_that_comes_near()
    {
        Turn($$$"""
            {{{Toy("MagnetBlue_1", 0, 0)}}}, {{{Toy("MagnetRed_1", 12, 0)}}}, {"Id": "Table_Rect", "Position": {"x": 12, "y": 2.2, "z": 0}}
            """);
        var blue = Toys.Single(static toy => toy.Type == ObstacleType.BlueMagnet).Body!;
        var red = Toys.Single(static toy => toy.Type == ObstacleType.RedMagnet).Body!;
        red.IsKinematic = true;
        RunSeconds(3);
        red.Position = blue.Position + new Vector3(3, 0, 0);
        RunSeconds(1);
        Assert.True((blue.Position with { Y = 0 }).Length() > 0.5f, "it doesn't feel the other one");
    }

    /// <summary>Otherwise they would hang in the air beside it, and fall with the first hit.</summary>
    [Theory]
    [InlineData("""{"w": 6, "moveX": {"min": -4, "max": 4, "speed": 2}}""")]
    [InlineData("""{"w": 6, "moveY": {"min": 0, "max": 3, "speed": 1.5}}""")]
    [InlineData("""{"w": 6, "rotate": true, "rotAxis": {"x": 0, "y": 1, "z": 0}, "rotSpeed": 30}""")]
    public void Towers_that_the_level_holds_still_ride_along_and_stand_when_they_are_let_go(string motion)
    {
        PlayTower(motion, header: "\"StabilizeOnSpawn\": true,", top: """
            , {"Id": "Wood_6", "Position": {"x": -0.85, "y": 10.25, "z": 0}},
            {"Id": "Box_1", "Position": {"x": -3.35, "y": 11, "z": 0}}, {"Id": "Box_1", "Position": {"x": 1.65, "y": 11, "z": 0}}
            """);
        var table = Scenes.FindComponent<Table>()!;
        var places = Array.ConvertAll(Toys, toy => PlaceOn(table, toy));
        RunSeconds(1.5);
        Assert.All(Toys, static toy => Assert.True(toy.Body!.IsKinematic));
        Controller.CurrentLevel!.ReleaseSpawnStabilization();
        RunSeconds(2);
        Assert.All(Toys.Zip(places), pair => Assert.Equal(0, Vector3.Distance(pair.Second, PlaceOn(table, pair.First)), 0.3f));
    }

    [Fact]
    public void A_rail_stands_still_under_the_table_that_slides_on_it()
    {
        Play("""{"Id": "Table_Sliding", "Position": {"x": 0, "y": 4, "z": 0}, "Custom": {"w": 6, "moveX": {"min": -2, "max": 2}}}""");
        var table = Scenes.FindComponent<Table>()!;
        var rail = table.PoleRoot!.GetBelow<MeshRenderer>()!;
        var (place, start) = (rail.Bounds.Center, table.FramePosition);
        RunSeconds(2);
        Assert.Equal((place, true), (rail.Bounds.Center, Vector3.Distance(start, table.FramePosition) > 0.5f));
    }

    [Theory]
    [InlineData("""{"w": 6, "moveX": {"min": -4, "max": 4, "speed": 2}}""")]
    [InlineData("""{"w": 6, "rotate": true, "rotAxis": {"x": 0, "y": 1, "z": 0}, "rotSpeed": 60}""")]
    public void Towers_still_stand_when_the_player_goes_on_with_more_balls(string motion)
    {
        PlayTower(motion);
        var table = Scenes.FindComponent<Table>()!;
        Controller.MovesRemaining = 1;
        Controller.NotifyMoveUsed(freeShot: false);
        RunSeconds(2.5);
        Assert.Equal(AttemptState.OutOfMoves, Controller.State);
        TakeProblems();
        var places = Array.ConvertAll(Toys, toy => PlaceOn(table, toy));
        LevelController.GrantBonusMoves(5, "rewarded", PaymentMethod.Ad);
        Service.EventManager.SendEvent(new MovesPurchasedEvent(5, MovesGrantSource.Rewarded));
        RunSeconds(1);
        Assert.All(Toys.Zip(places), pair => Assert.Equal(0, Vector3.Distance(pair.Second, PlaceOn(table, pair.First)), 0.01f));
    }

    [Fact]
    public void Nothing_moves_while_the_level_is_held()
    {
        Play("""
            {"Id": "Table_Rect", "Custom": {"moveX": {"min": -4, "max": 4, "speed": 4}}}, {"Id": "Box_2",
              "Position": {"x": 0, "y": 9, "z": 0}}
            """);
        var table = Scenes.FindComponent<Table>()!;
        RunSeconds(1);
        Level.MotionHeld = true;
        RunSeconds(0.1);
        var place = table.FramePosition;
        RunSeconds(1);
        Assert.Equal((place, Vector3.Zero), (table.FramePosition, table.LinearVelocity));
        Level.MotionHeld = false;
        RunSeconds(0.5);
        Assert.NotEqual(place, table.FramePosition);
    }

    void Turn(string toys) => Play($$$"""
        {"Id": "Table_Round", "Position": {"x": 0, "y": 2.2, "z": 0}, "Custom": {"w": 6, "d": 6, "rotate": true,
          "rotAxis": {"x": 0, "y": 1, "z": 0}, "rotSpeed": 25}}, {{{toys}}}
        """);

    static string Toy(string id, double x, int row) => $$$"""{"Id": "{{{id}}}", "Position": {"x": {{{x}}}, "y": {{{2.7 + row}}}, "z": 0}}""";

    void PlayTower(string motion, string header = "", string top = "") => Play($$$"""
        {"Id": "Table_Rect", "Position": {"x": 0, "y": 4, "z": 0}, "Custom": {{{motion}}}},
        {"Id": "Can_2", "Position": {"x": -1.7, "y": 5, "z": 0}}, {"Id": "Can_2", "Position": {"x": 0, "y": 5, "z": 0}},
        {"Id": "Can_2", "Position": {"x": -0.85, "y": 7, "z": 0}}, {"Id": "Box_2", "Position": {"x": -0.85, "y": 9, "z": 0}}{{{top}}}
        """, header: header);

    static SceneObject AddBall(Vector3 place)
    {
        var ball = new SceneObject("Ball") { Tag = "Ball", Position = place };
        ball.Add<SphereCollider>().Radius = 0.5f;
        ball.Add<Rigidbody>().AngularDamping = 20;
        return ball;
    }

    static Vector3 PlaceOn(Table table, Obstacle toy) =>
        Vector3.Transform(toy.Body!.Position - table.FramePosition, Quaternion.Inverse(table.FrameRotation));
}
