/*
 * Follows an effect template to what is drawn: players write four corners for a particle, the
 * batch renderer makes a mesh of them, and the template lends material copies and tables of its
 * curves. The tests change one template, which the constructor sets up for a single particle that
 * stays where its player is. Material copies exist from the first Retain to the last Release, and
 * a player holds them from Play to Stop.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Foundation.ParticleEffects;

namespace Toolbox.Tests.ParticleEffects;

public class ParticleEffectGeometryTests : RuntimeTest
{
    readonly ParticleEffectTemplate m_template = new() { Name = "Sparks", CustomData1 = new ParticleNumbers { Y = 7 } };

    public ParticleEffectGeometryTests()
    {
        // One burst of one particle, without speed or radius, puts the particle exactly at the
        // player's position, so its corners can be worked out by hand.
        m_template.Emission.RateOverTime = 0;
        m_template.Emission.Bursts.Add(new Burst { Count = 1 });
        m_template.Shape.CircleRadius = 0;
        (m_template.StartProperties.StartSpeed, m_template.StartProperties.StartSize, m_template.StartProperties.StartRotation) =
            (0, 2, 90);
        // The corners carry colour multiplied by alpha: white at 0.2 arrives as 0.2 in all four
        // channels.
        m_template.StartProperties.StartColor = Color.White.WithAlpha(0.2f);
    }

    [Fact]
    public void Effects_can_share_a_mesh()
    {
        var first = Play(Vector3.Zero);
        var second = Play(new Vector3(5, 0, 0));
        RunFrames(1);
        var corners = new VertexData[16];
        // The return value is the number of corners written, so the second effect goes on in the
        // span where the first one stopped.
        int count = first.BuildGeometry(corners, Matrix4x4.Identity);
        count += second.BuildGeometry(corners.AsSpan(count), Matrix4x4.Identity);

        var renderer = ParticleEffectBatchRenderer.Create("Sparks", new BatchParams([], null, false, 0, 0));
        var mesh = renderer.Owner.Get<MeshRenderer>()!.Mesh!;
        renderer.ApplyMeshData<VertexData>(corners, 0, count);
        Assert.Equal("ParticleEffectBatchMesh_ParticleEffectBatchRenderer_Sparks", mesh.Name);
        // Of the 16 corners 8 are in use. They make two quads of 6 indices each, and those of the
        // second quad start from corner 4.
        Assert.Equal([new SubMesh(0, 12)], mesh.SubMeshes.ToArray());
        Assert.Equal([4, 7, 6, 6, 5, 4], mesh.Indices[6..12].ToArray());

        // A quarter turn brings the lower left corner to the lower right.
        var shown = mesh.GetStream<VertexData>().Items;
        AssertNear(new Vector3(1, -1, 0), shown[0].Position);
        AssertNear(new Vector3(6, -1, 0), shown[4].Position);
        // The upper right corner (1, 1) of a quad of size 2 turns to (-1, 1), and the player at x
        // = 5 moves it to (4, 1). Its texture coordinate does not turn with it.
        AssertNear(new Vector3(4, 1, 0), shown[6].Position);
        Assert.Equal((new Vector4(0.2f), Vector2.One), (shown[6].Color, shown[6].UV));

        // The same mesh must grow from 12 indices to 15,000, as 10,000 corners make 2500 quads.
        renderer.ApplyMeshData<VertexData>(new VertexData[10_000], 0, 10_000);
        Assert.Equal(2500 * 6, mesh.Indices.Length);
    }

    [Fact]
    public void Corners_may_tell_more_of_their_particle()
    {
        var player = Play(new Vector3(5, 3, 0));
        RunFrames(30);
        var corners = new VertexDataRich[4];
        // WorldToLocal brings the corner positions back around the origin, while the centre stored
        // beside them stays at (5, 3) in the world.
        player.BuildGeometry(corners, player.Owner.WorldToLocal);
        AssertNear(new Vector3(1, -1, 0), corners[0].Position);
        Assert.Equal(new Vector4(0, 7, 0, 0), corners[3].Custom1);
        Assert.Equal(new Vector4(5, 3, MathF.PI / 2, 2), corners[3].CenterXY_RotationSize);
        // The two lifetime numbers add up to 1 whatever the particle's age.
        Assert.Equal(1, corners[3].VelocityXY_LifetimeXY.Z + corners[3].VelocityXY_LifetimeXY.W, 1e-5f);
    }

    [Fact]
    public void There_is_one_shared_renderer_for_each_kind_of_effect()
    {
        var material = new Material();
        var shared = ParticleEffectBatchRenderer.GetShared(new BatchParams([material], null, true, 1, 2));
        // The arrays are different objects with the same material in them, so the lookup has to
        // compare their contents.
        Assert.Same(shared, ParticleEffectBatchRenderer.GetShared(new BatchParams([material], null, true, 1, 2)));
        Assert.NotSame(shared, ParticleEffectBatchRenderer.GetShared(new BatchParams([new Material()], null, true, 1, 2)));
        // A destroyed renderer must not be handed out again: the same parameters then give a new
        // one.
        shared.Owner.DestroyNow();
        Assert.NotSame(shared, ParticleEffectBatchRenderer.GetShared(new BatchParams([material], null, true, 1, 2)));
    }

    [Fact]
    public void What_players_share_lives_as_long_as_one_of_them()
    {
        m_template.Materials = [new Material { Name = "Glow" }];
        Assert.Throws<InvalidOperationException>(() => m_template.MaterialInstances);
        var first = Play(Vector3.Zero);
        var material = Assert.Single(m_template.MaterialInstances);
        Assert.Equal("Glow (Instance)", material!.Name);
        var second = Play(Vector3.Zero);
        // The second player still holds the template, so the copy must survive until that one
        // stops as well.
        first.Stop();
        Assert.Same(material, m_template.MaterialInstances[0]);
        second.Stop();
        Assert.Throws<InvalidOperationException>(() => m_template.MaterialInstances);

        // One Release too many is reported as a problem and does not throw.
        m_template.Release();
        Assert.Equal(["ParticleEffectTemplate Sparks Release() called but runtime data is null."], TakeProblems());
    }

    [Fact]
    public void Each_material_is_copied_with_the_first_texture_and_missing_entries_keep_their_places()
    {
        var texture = new Texture("Sheet", 8, 8);
        m_template.Sprites = [null, new Sprite("Corner", texture, new Area(4, 0, 4, 2))];
        m_template.Materials = [new Material(), null, new Material()];
        // Copies and tables can be read from here on, as Retain creates them.
        m_template.Retain();
        var copies = m_template.MaterialInstances;
        Assert.Equal(
            [texture, null, texture], copies.Select(m => m != null ? m.Values.GetTexture(Material.MainTextureValue) : null));
        Assert.Equal(new Vector4(0, 0, 1, 1), m_template.BlittableData.SpriteUV(0));
        // The area starts at (4, 0) and measures 4 by 2 in a texture of 8 by 8, which gives 4/8,
        // 0, 8/8 and 2/8. The missing sprite before it stands for the whole texture.
        Assert.Equal(new Vector4(0.5f, 0, 1, 0.25f), m_template.BlittableData.SpriteUV(1));

        // A refresh with unchanged materials keeps the copies. They are replaced once the list of
        // materials differs.
        m_template.RefreshBlittableData();
        Assert.Same(copies, m_template.MaterialInstances);
        m_template.Materials = [];
        m_template.RefreshBlittableData();
        Assert.Empty(m_template.MaterialInstances);
    }

    [Fact]
    public void Players_read_tables_of_the_curves_and_see_an_edit_after_a_refresh()
    {
        m_template.OverLifetime.SizeOverLifetime =
            new MinMaxCurve(Curve.Constant(0), Curve.Steps((0, 1), (0.51f, 3)), multiplier: 2);
        m_template.Retain();
        // The table has 32 steps, with straight lines between its entries. Entry 16 holds 1 * 2 =
        // 2 and entry 17, past the jump at 0.51, holds 3 * 2 = 6, so 16.5 gives 4. The second
        // argument blends the two curves: 0.5 lies halfway between 0 and 6.
        var size = m_template.BlittableData.SizeOverLifetime;
        Assert.Equal(
            (2, 4, 6, 3), (size.Evaluate(0.5f, 1), size.Evaluate(16.5f / 32, 1), size.Evaluate(1, 1), size.Evaluate(1, 0.5f)));

        // The tables are a snapshot, so an edit made after Retain stays unseen until the refresh.
        m_template.Noise = new ParticleNoiseSettings();
        Assert.Null(m_template.BlittableData.Noise);
        m_template.RefreshBlittableData();
        Assert.Equal(0.25f, m_template.BlittableData.Noise!.Value.EvaluateStrength(0.5f));
    }

    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{actual}");

    ParticleEffectPlayer Play(Vector3 position)
    {
        var player = new SceneObject("Effect").Add<ParticleEffectPlayer>();
        player.Owner.Position = position;
        player.EffectTemplate = m_template;
        player.Play();
        return player;
    }
}
