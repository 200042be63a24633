using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using SkiaSharp;

namespace Engine.Tests.Drawing;

public sealed class ParticleShapeTests : EngineTest
{
    public ParticleShapeTests() => DrawingModule.Connect();

    [Fact]
    public void Those_born_at_once_can_stand_at_equal_distances()
    {
        var shape = new ParticleShape { Kind = ParticleShapeKind.Line, Size = new Vector3(4, 0, 0) };
        shape.RadiusSweep = new ParticleSweep { Mode = ParticleSweepMode.Even };
        Assert.Equal([-2f, -1, 0, 1], Enumerable.Range(0, 4).Select(i => shape.Pick(Rng.Shared, new(0, i / 4f)).Position.X));
    }

    [Theory]
    [InlineData(10)]
    [InlineData(12)]
    [InlineData(25)]
    public void As_many_births_as_steps_take_one_step_each(int count)
    {
        var shape = new ParticleShape { Kind = ParticleShapeKind.Line };
        shape.RadiusSweep = new ParticleSweep { Mode = ParticleSweepMode.Even, Step = 1f / count };
        Assert.Distinct(Enumerable.Range(0, count).Select(i => shape.Pick(Rng.Shared, new(0, i / (float)count)).Position.X));
    }

    [Fact]
    public void As_many_births_as_corners_take_one_corner_each()
    {
        var shape = new ParticleShape { Kind = ParticleShapeKind.Mesh, Mesh = TwoTriangles(), MeshPart = ParticleMeshPart.Corners };
        shape.MeshSweep = new ParticleSweep { Mode = ParticleSweepMode.Even };
        Assert.Distinct(Enumerable.Range(0, 6).Select(i => shape.Pick(Rng.Shared, new(0, i / 6f)).Position));
    }

    [Theory]
    [InlineData(ParticleSweepMode.Round, 0, 1.25f, 0.25f)]
    [InlineData(ParticleSweepMode.BackAndForth, 0, 1.25f, 0.75f)]
    [InlineData(ParticleSweepMode.Round, 0.2f, 0.55f, 0.4f)]
    public void Radius_and_arc_are_swept_each_on_its_own(ParticleSweepMode mode, float step, float time, float radius)
    {
        var shape = new ParticleShape { Kind = ParticleShapeKind.Circle, Radius = 1, ArcSweep = new ParticleSweep { Speed = 0 } };
        shape.RadiusSweep = new ParticleSweep { Mode = mode, Step = step };
        AssertNear(new Vector3(radius, 0, 0), shape.Pick(Rng.Shared, new(time)).Position);
    }

    [Fact]
    public void A_sweep_that_slows_down_stays_where_it_has_come_to()
    {
        var shape = new ParticleShape { Kind = ParticleShapeKind.Line };
        shape.RadiusSweep = new ParticleSweep { Speed = new MinMaxCurve(Curve.Straight(0, 0.2f, 1, 0)) };
        AssertNear(new Vector3(0.2f + 0.15f - 0.5f, 0, 0), shape.Pick(Rng.Shared, new(Time: 3, Duration: 2)).Position);
    }

    [Theory]
    [InlineData(ParticleMeshPart.Corners, -1, 0.25f, 1, 0)]
    [InlineData(ParticleMeshPart.Edges, -1, 0.25f, 0.5f, 0.5f)]
    [InlineData(ParticleMeshPart.Edges, 1, 1 / 6f, 5.5f, 0)]
    public void A_mesh_is_swept_in_the_order_of_its_triangles(ParticleMeshPart part, int subMesh, float time, float x, float y)
    {
        var shape = new ParticleShape { Kind = ParticleShapeKind.Mesh, Mesh = TwoTriangles(), MeshPart = part, SubMesh = subMesh };
        shape.MeshSweep = new ParticleSweep();
        AssertNear(new Vector3(x, y, 0), shape.Pick(Rng.Shared, new(time)).Position);
    }

    [Theory]
    [InlineData(ParticleScaling.Own, ParticleSpace.Local)]
    [InlineData(ParticleScaling.Own, ParticleSpace.World)]
    [InlineData(ParticleScaling.Shape, ParticleSpace.Local)]
    public void Births_stay_on_their_source_however_the_emitter_is_scaled(ParticleScaling scaling, ParticleSpace space)
    {
        var body = new SceneObject("Body") { Position = new Vector3(0, 0, 7) }.Add<MeshRenderer>();
        body.Mesh = TwoTriangles();
        var system = new SceneObject("Effect", new SceneObject("Parent") { LocalScale = new Vector3(2) }).Add<ParticleSystem>();
        var shape = new ParticleShape { Kind = ParticleShapeKind.Mesh, MeshPart = ParticleMeshPart.Corners, MeshSweep = new() };
        (system.Effect, system.ShapeSource) = (new ParticleEffect { Shape = shape, Scaling = scaling, Space = space }, body);
        system.Emit(1);
        AssertNear(body.Owner.Position, system.Bounds.Center);
    }

    [Fact]
    public void A_picture_gives_births_only_where_it_can_be_seen()
    {
        var shape = new ParticleShape { Kind = ParticleShapeKind.Picture, Picture = RedUpperLeftQuarter(), GivesColor = true };
        for (int i = 0; i < 50; i++)
        {
            var start = shape.Pick(Rng.Shared);
            Assert.True(start.Position is { X: >= -0.5f and <= 0, Y: >= 0 and <= 0.5f });
            Assert.Equal(new Color(1, 0, 0), start.Color);
        }
    }

    [Theory]
    [InlineData(0, ColorChannel.Alpha, 0)]
    [InlineData(1, ColorChannel.Alpha, 20)]
    [InlineData(1, ColorChannel.Green, 0)]
    public void A_texture_drops_births_by_the_chosen_coordinates_and_channel(int uvChannel, ColorChannel channel, int born)
    {
        var mesh = TwoTriangles();
        mesh.Uv.Set([.. Enumerable.Repeat(new Vector2(0.8f), 6)]);
        mesh.Uv2.Set([.. Enumerable.Repeat(new Vector2(0.2f, 0.8f), 6)]);
        var system = new SceneObject("Effect").Add<ParticleSystem>();
        system.Effect = new ParticleEffect { Shape = new ParticleShape { Kind = ParticleShapeKind.Mesh, Mesh = mesh } };
        system.Effect.Shape.Texture = new ParticleShapeTexture
        {
            Sprite = RedUpperLeftQuarter(),
            UvChannel = uvChannel,
            ClipChannel = channel,
            ClipThreshold = 0.5f,
        };
        system.Emit(20);
        Assert.Equal(born, system.ParticleCount);
    }

    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-3f, $"expected {expected}, got {actual}");

    /// <summary>One at the origin and one five units to the right, each with a material of its own.</summary>
    static Mesh TwoTriangles()
    {
        var mesh = new Mesh();
        mesh.Positions.Set([new(0, 0, 0), new(1, 0, 0), new(0, 1, 0), new(5, 0, 0), new(6, 0, 0), new(5, 1, 0)]);
        mesh.SetIndices([0, 1, 2, 3, 4, 5]);
        mesh.SetSubMeshes(new SubMesh(0, 3), new SubMesh(3, 3));
        return mesh;
    }

    static Sprite RedUpperLeftQuarter()
    {
        string folder = App.ContentFolder = Directory.CreateTempSubdirectory("picture").FullName;
        using var bitmap = new SKBitmap(8, 8);
        bitmap.Erase(SKColors.Transparent);
        for (int i = 0; i < 16; i++) bitmap.SetPixel(i % 4, i / 4, SKColors.Red);
        using (var file = File.Create(Path.Combine(folder, "mark.png"))) bitmap.Encode(file, SKEncodedImageFormat.Png, 100);
        return Assets.Load<Sprite>("mark");
    }
}
