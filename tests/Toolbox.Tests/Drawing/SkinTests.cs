using System.Numerics;
using Engine.Drawing;
using Engine.Tests;

namespace Toolbox.Tests.Drawing;

public sealed class SkinTests : EngineTest
{
    [Fact]
    public void Bones_bend_a_body_and_the_places_where_particles_are_born_on_it()
    {
        DrawingModule.Connect();
        var body = new SceneObject("Body") { Position = new Vector3(0, 0, 7) }.Add<MeshRenderer>();
        var rest = body.Mesh = new Mesh();
        rest.Positions.Set([new(0, 0, 0), new(1, 0, 0), new(0, 1, 0), new(5, 0, 0), new(6, 0, 0), new(5, 1, 0)]);
        rest.SetIndices([0, 1, 2, 3, 4, 5]);
        rest.SetSubMeshes(new SubMesh(0, 3), new SubMesh(3, 3));
        var skin = body.Owner.Add<MeshSkin>();
        skin.Bones = [new("Left", body.Owner), new("Right", body.Owner) { LocalPosition = new Vector3(5, 0, 0) }];
        skin.Bind();
        skin.Bones[1].LocalPosition += new Vector3(0, 3, 0);
        RunFrames(1);

        var system = new SceneObject("Effect") { Position = new Vector3(-9, 0, 0) }.Add<ParticleSystem>();
        var shape = new ParticleShape { Kind = ParticleShapeKind.Mesh, MeshPart = ParticleMeshPart.Corners, SubMesh = 1 };
        shape.MeshSweep = new ParticleSweep();
        (system.Effect, system.ShapeSource) = (new ParticleEffect { Shape = shape }, body);
        system.Emit(1);
        Assert.True(Vector3.Distance(new Vector3(5, 3, 7), system.Bounds.Center) < 1e-3f);

        skin.Enabled = false;
        Assert.Same(rest, body.Mesh);
    }

    [Fact]
    public void Bones_bend_the_grid_of_a_sprite()
    {
        var skin = new SceneObject("Bar").Add<SpriteSkin>();
        skin.Bones = [new("Left") { Position = new Vector3(-2, 0, 0) }, new("Right") { Position = new Vector3(2, 0, 0) }];
        (skin.Columns, skin.Rows) = (1, 1);
        skin.Bind();
        skin.Bones[1].LocalScale = new Vector3(1, 4, 1);
        var grid = skin.Deform(new Sprite(new Texture("Bar", 4, 1), pixelsPerUnit: 1));
        Assert.Equal([-0.5f, -2, 0.5f, 2], grid.ToArray().Select(static vertex => MathF.Round(vertex.Y, 1)));
    }
}
