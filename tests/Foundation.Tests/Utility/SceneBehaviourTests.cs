using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Foundation.Tests.Utility;

public sealed class SceneBehaviourTests : RuntimeTest
{
    [Fact]
    public void A_spinner_turns_by_its_speed()
    {
        var o = new SceneObject("Coin");
        o.Add<RotateIndefinitely>();
        Play(1 / 6f);
        Assert.Equal(90, Angles.ToEuler(o.Rotation).Z, 2f);
    }

    [Fact]
    public void A_change_too_small_to_see_moves_nothing()
    {
        var o = new SceneObject("Row") { Position = new Vector3(1, 2, 3) };
        o.SetPositionX(1.001f);
        Assert.Equal(1, o.Position.X);
        o.SetPositionX(1.01f).SetPositionY(5);
        Assert.Equal(new Vector3(1.01f, 5, 3), o.Position);
    }
}
