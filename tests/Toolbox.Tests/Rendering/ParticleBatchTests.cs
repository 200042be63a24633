using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Foundation.ParticleSystems;
using Foundation.Tests.Promises;
using static SDL.SDL3;

namespace Toolbox.Tests.Rendering;

public sealed class ParticleBatchTests : PromiseTest
{
    const int Size = 64;

    [Fact]
    public void Elements_of_one_kind_share_a_batch_while_they_are_enabled()
    {
        var material = new Material();
        var first = AddElement(material);
        var second = AddElement(material);
        var third = AddElement(material);
        var otherGroup = AddElement(material, group: 1);
        var otherMaterial = AddElement(new Material());
        Assert.Equal([0, 1, 2, 0, 0], Places());

        second.Enabled = false;
        Assert.Equal([0, -1, 1, 0, 0], Places());
        Assert.False(second.ParticleSystem.IsBatched);
        first.Owner.DestroyNow();
        second.Enabled = true;
        Assert.Equal([-1, 1, 0, 0, 0], Places());

        int[] Places() => [.. new[] { first, second, third, otherGroup, otherMaterial }.Select(static e => e.RegisteredBatchIndex)];
    }

    /// <summary>On a machine without OpenGL it passes without checking.</summary>
    [Fact]
    public void A_batch_shows_the_first_1024_particles_in_the_order_of_joining()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        using var window = GameWindow.Open("Test", Size, Size);
        if (window == null) return;
        using var target = new RenderTarget(GraphicsDevice.Current!, Size, Size);
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Target, camera.Orthographic, camera.OrthographicSize) = (target, true, 2);
        (camera.ClearFlags, camera.BackgroundColor) = (ClearFlags.Color, Color.Black);
        camera.Owner.Position = new Vector3(0, 0, -5);

        ParticleBatchElement[] elements = [AddElement(null, x: -1), AddElement(null, x: 0), AddElement(null, x: 1)];
        foreach (var element in elements) element.ParticleSystem.Emit(600);
        Assert.Equal([true, true, false], Seen());
        elements[0].Enabled = false;
        Assert.Equal([true, true, true], Seen());

        bool[] Seen()
        {
            camera.Render();
            byte[] pixels = target.ReadPixels();
            return [.. new[] { -1, 0, 1 }.Select(x => pixels[(Size / 2 * Size + Size / 2 + x * Size / 4) * 4] > 128)];
        }
    }

    static ParticleBatchElement AddElement(Material? material, int group = 0, float x = 0)
    {
        var o = new SceneObject("Particles") { Position = new Vector3(x, 0, 0) };
        o.SetActive(false);
        var system = o.Add<ParticleSystem>();
        system.Effect = new ParticleEffect { Speed = 0, Size = 0.5f };
        system.Material = material;
        var element = o.Add<ParticleBatchElement>();
        (element.ParticleSystem, element.GroupKey) = (system, group);
        o.SetActive(true);
        return element;
    }
}
