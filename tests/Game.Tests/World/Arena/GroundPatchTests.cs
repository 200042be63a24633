using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Drawing;

namespace Game.Tests.World.Arena;

public sealed class GroundPatchTests : GameTest
{
    readonly GroundPatches m_patches;

    public GroundPatchTests()
    {
        new SceneObject("Camera") { Tag = Camera.MainTag, Position = new Vector3(0, 8, -90) }.Add<Camera>();
        m_patches = Assets.Load<SceneObject>("arenas/Desert").Clone().GetBelow<GroundPatches>()!;
        m_patches.Get<SandTerrain>()!.Enabled = false;
    }

    [Fact]
    public void Each_pole_in_the_sand_has_a_heap_as_long_as_it_is_there()
    {
        var table = Add("entities/Table_Round");
        RunFrames(1);
        var patch = Assert.Single(Shown());
        table.PoleRoot!.SetActive(false);
        RunFrames(1);
        Assert.Empty(Shown());
        table.PoleRoot.SetActive(true);
        RunFrames(1);
        Assert.Same(patch, Assert.Single(Shown()));
        table.Owner.Destroy();
        RunFrames(2);
        Assert.Empty(Shown());
    }

    [Fact]
    public void Each_leg_has_one_of_its_own_which_stays_at_its_foot()
    {
        var table = Add("entities/Table_Rect");
        table.Owner.Position = new Vector3(0, 2.2f, 0);
        RunFrames(1);
        var before = Places();
        Assert.Equal(4, before.Count);

        table.PoleRoot!.Position += new Vector3(5, 0, 0);
        RunFrames(1);
        Assert.All(Places().Zip(before), static pair => Assert.Equal(5, pair.First.X - pair.Second.X, 0.1f));

        List<Vector3> Places() => [.. Shown().Select(static patch => patch.Owner.Position)];
    }

    static Table Add(string path) => Assets.Load<SceneObject>(path).Clone().Get<Table>()!;

    List<MeshRenderer> Shown()
    {
        var renderers = new List<MeshRenderer>();
        foreach (var child in m_patches.Owner.Children) child.GetAllBelow(renderers);
        return renderers.FindAll(static renderer => renderer.Enabled);
    }
}
