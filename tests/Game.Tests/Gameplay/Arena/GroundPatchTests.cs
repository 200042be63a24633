using Core.Gameplay;
using Engine.Assets;
using Engine.Drawing;

namespace Game.Tests.Gameplay.Arena;

public sealed class GroundPatchTests : GameTest
{
    readonly GroundPatches m_patches;

    public GroundPatchTests()
    {
        new SceneObject("Camera") { Tag = Camera.MainTag }.Add<Camera>();
        m_patches = Assets.Load<SceneObject>("arenas/Desert").Clone().GetBelow<GroundPatches>()!;
        m_patches.Get<SandTerrain>()!.Enabled = false;
    }

    [Fact]
    public void Each_pole_in_the_sand_has_a_heap_as_long_as_it_is_there()
    {
        var table = Add("entities/Table_Round");
        Add("entities/Table_Rect");     // stands on legs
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

    static Table Add(string path) => Assets.Load<SceneObject>(path).Clone().Get<Table>()!;

    List<MeshRenderer> Shown()
    {
        var renderers = new List<MeshRenderer>();
        foreach (var child in m_patches.Owner.Children) child.GetAllBelow(renderers);
        return renderers.FindAll(static renderer => renderer.Enabled);
    }
}
