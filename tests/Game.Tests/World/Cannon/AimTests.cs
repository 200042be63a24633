using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Drawing;
using Engine.Input;

namespace Game.Tests.World.Cannon;

public sealed class AimTests : CannonTest
{
    readonly Camera m_camera;

    public AimTests()
    {
        m_camera = AddCamera();
        var table = Assets.Load<SceneObject>("entities/Table_Rect").Clone(new Vector3(0, 4, 0), Quaternion.Identity).Get<Table>()!;
        RunFrames(1);
        Cannon.SetBottomDeadZone([table], m_camera);
    }

    [Theory]
    [InlineData(0, 9, 1, true)]             // into the sky
    [InlineData(0, 4, 0.5f, true)]          // onto the table
    [InlineData(0, 3.7f, -1.5f, false)]     // at its front side
    [InlineData(0, 1, -1, false)]           // below it
    [InlineData(7, 1, -1, false)]           // below and beside it
    [InlineData(12, 9, 1, false)]           // beside the window
    public void A_tap_shoots_only_at_what_can_stand_on_a_table(float x, float y, float z, bool shoots)
    {
        var ball = Cannon.LoadedBall;
        TapAt(new Vector3(x, y, z));
        Assert.Equal(shoots, Cannon.LoadedBall != ball);
    }

    [Fact]
    public void A_tap_on_a_stage_that_waits_shoots_nothing()
    {
        var wagon = new SceneObject("Stage");
        AddToy<Obstacle>(new Vector3(2, 7, 0)).Owner.SetParent(wagon);
        Level.LaterStages.Add(wagon);
        var ball = Cannon.LoadedBall;
        TapAt(new Vector3(2.5f, 7.4f, -1));
        Assert.Same(ball, Cannon.LoadedBall);
        Level.LaterStages.Clear();
        TapAt(new Vector3(2.5f, 7.4f, -1));
        Assert.NotSame(ball, Cannon.LoadedBall);
    }

    [Theory]
    [InlineData(7.4f, -1)]      // on its front
    [InlineData(8, 0.9f)]       // on its top
    public void A_tap_on_a_toy_hits_it(float y, float z)
    {
        var toy = AddToy<Obstacle>(new Vector3(2, 7, 0));
        TapAt(new Vector3(2.5f, y, z));
        RunFrames(40);
        Assert.True(toy.Completed);
    }

    [Fact]
    public void A_toy_that_has_slipped_between_two_tables_is_aimed_at_above_them()
    {
        Assets.Load<SceneObject>("entities/Table_Rect").Clone(new Vector3(8.6f, 4, 0), Quaternion.Identity);
        AddToy<Obstacle>(new Vector3(4.3f, 4, -1.3f), size: 0.5f);
        RunFrames(1);
        PointAt(InputKind.TouchBegan, new Vector3(4.3f, 3.9f, -1.55f));
        Assert.True(Cannon.AimTarget is { Y: > 4.2f }, $"{Cannon.AimTarget}");
    }

    void TapAt(Vector3 place)
    {
        PointAt(InputKind.TouchBegan, place);
        PointAt(InputKind.TouchEnded, place);
    }

    void PointAt(InputKind kind, Vector3 place)
    {
        PlayerInput.Report(new InputEvent(kind, Touch.MouseId, m_camera.WorldToScreen(place).AsVector2()));
        RunFrames(1);
    }
}
