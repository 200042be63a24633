using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Drawing;
using Engine.Maths;

namespace Game.Tests.World.Arena;

public sealed class SandTests : GameTest
{
    readonly SandGround m_sand;
    readonly SandTerrain m_terrain;

    public SandTests()
    {
        new SceneObject("Camera") { Tag = Camera.MainTag, Position = new Vector3(0, 9, -50) }.Add<Camera>();
        m_sand = Assets.Load<SceneObject>("arenas/Desert").Clone().GetBelow<SandGround>()!;
        m_terrain = m_sand.ActiveTerrain!;
        RunFrames(1);
    }

    [Fact]
    public void A_toy_digs_in_and_fades_and_its_crater_fills_up_again()
    {
        var toy = Place("Box_1", new Vector3(0, 2, 0)).Get<Obstacle>()!;
        RunFrames(45);
        Assert.True(toy.Completed && m_sand.Holds(toy));
        Assert.InRange(toy.Owner.Position.Y, 0, 0.35f);
        Assert.True(m_terrain.HeightAt(0, 0) < -0.1f);
        RunFrames(160, seconds: 0.1);
        Assert.True(toy == null);
        Assert.Equal(0, m_terrain.HeightAt(0, 0), 0.0001f);
    }

    [Theory]
    [InlineData("Box_1", 0, 0, 0, SandGround.Imprint.Slab)]
    [InlineData("Box_1", 0, 45, 0, SandGround.Imprint.Ridge)]
    [InlineData("Box_1", 35, 45, 0, SandGround.Imprint.Pit)]
    [InlineData("Can_1", 0, 0, 0, SandGround.Imprint.Bowl)]
    [InlineData("Can_1", 0, 90, 0, SandGround.Imprint.Trough)]
    [InlineData("Can_1", 0, 0, 0.5f, SandGround.Imprint.Skid)]
    public void The_imprint_follows_from_how_a_toy_lands(string kind, float x, float z, float slide, SandGround.Imprint imprint)
    {
        var toy = Place(kind, Vector3.UnitY).Get<Obstacle>()!;
        toy.Owner.Rotation = Angles.FromEuler(x, 0, z);
        Assert.Equal(imprint, m_sand.MarkOf(toy, Bounds.Around(Vector3.UnitY, Vector3.One), slide * Vector3.UnitX).Imprint);
    }

    [Fact]
    public void The_mesh_covers_its_bounds_exactly_once_and_faces_up()
    {
        var mesh = m_terrain.Owner.Find("SandTerrain (runtime)")!.Get<MeshRenderer>()!.Mesh!;
        double area = 0;
        for (int i = 0; i < mesh.Indices.Length; i += 3)
        {
            var points = mesh.Positions.Items;
            var first = points[mesh.Indices[i]];
            float twice = Vector3.Cross(points[mesh.Indices[i + 1]] - first, points[mesh.Indices[i + 2]] - first).Y;
            Assert.True(twice > 0);
            area += twice / 2;
        }

        Assert.Equal(mesh.Bounds.Size.X * mesh.Bounds.Size.Z, area, 0.05);
    }

    [Fact]
    public void Ruts_never_deepen_survive_a_new_floor_and_end_with_the_level()
    {
        Dig();
        float depth = m_terrain.HeightAt(0, 0);
        Assert.True(depth < -0.1f);
        Dig();
        Assert.Equal(depth, m_terrain.HeightAt(0, 0));
        SandTerrain.LevelFloor = 1;
        RunFrames(1);
        Assert.Equal(1 + depth, m_terrain.HeightAt(0, 0), 0.001f);
        m_terrain.FinishRuts();
        Assert.False(Dig());
        m_terrain.ClearTransient();
        RunFrames(1);
        Assert.Equal(1, m_terrain.HeightAt(0, 0), 0.001f);

        bool Dig()
        {
            bool goesOn = m_terrain.DigRut(new Vector3(-2, 0, 0), new Vector3(2, 0, 0), halfTread: 0.2f, depth: 0.15f);
            RunFrames(10);
            return goesOn;
        }
    }

    [Fact]
    public void A_pole_that_moves_loses_its_mound_for_good()
    {
        var table = Place("Table_Round", new Vector3(0, 3, 0));
        RunFrames(2);
        Assert.True(m_terrain.HeightAt(0, 0) > 0.2f);
        table.Position += new Vector3(0.5f, 0, 0);
        RunFrames(30);
        Assert.Equal(0, m_terrain.HeightAt(0.5f, 0), 0.0001f);
    }

    [Fact]
    public void Without_a_terrain_toys_get_heaps_and_the_decals_are_bounded()
    {
        m_terrain.Enabled = false;
        Place("Box_1", new Vector3(0, 2, 0));
        RunFrames(45);
        Assert.Equal((1, 1), (Heaps(), m_sand.DecalCount));
        for (int i = 0; i < 100; i++) m_sand.OnGroundExplosion(Vector3.Zero);
        Assert.Equal(64, m_sand.DecalCount);
        RunFrames(160, seconds: 0.1);
        Assert.Equal((0, 0), (Heaps(), m_sand.DecalCount));

        int Heaps() => m_sand.Owner.GetAllBelow<MeshRenderer>().Count(static shown => shown.Owner.Name.StartsWith("GroundPatch"));
    }

    static SceneObject Place(string kind, Vector3 position) =>
        Assets.Load<SceneObject>("entities/" + kind).Clone(position, Quaternion.Identity);
}
