using System.Numerics;
using Engine.Dynamics;
using Engine.Tests.Dynamics;

namespace Toolbox.Tests.Dynamics;

public sealed class MeshColliderTests : PhysicsTest
{
    [Fact]
    public void A_surface_is_solid_from_its_front()
    {
        var sheet = new SceneObject("sheet") { LocalPosition = new Vector3(10, 0, 0) }.Add<MeshCollider>();
        sheet.Vertices = [new(-1, 0, -1), new(-1, 0, 1), new(1, 0, 1), new(1, 0, -1)];
        sheet.Indices = [0, 1, 2, 0, 2, 3];
        Assert.True(Physics.Raycast(new Vector3(10, 5, 0), -Vector3.UnitY));
        Assert.False(Physics.Raycast(new Vector3(10, -5, 0), Vector3.UnitY));
        var ball = Ball(new Vector3(10.3f, 1, 0.2f), 0.3f);
        RunSeconds(1);
        Assert.Equal(0.3f, ball.Position.Y, 0.01f);
    }
}
