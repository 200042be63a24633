using System.Numerics;
using Engine.Drawing;
using Foundation.Rendering;
using Foundation.Tests.Promises;

namespace Toolbox.Tests.Rendering;

public sealed class RenderingUtilitiesTests : PromiseTest
{
    [Fact]
    public void A_warm_up_shows_everything_once_and_leaves_as_it_was()
    {
        var content = new SceneObject("Content");
        content.SetActive(false);
        var playing = AddParticles(content, playOnEnable: true);
        var resting = AddParticles(content, playOnEnable: false);
        var warmUp = new SceneObject("Warm-up");
        warmUp.SetActive(false);
        var renderer = warmUp.Add<ShaderWarmUpRenderer>();
        renderer.Camera = warmUp.Add<Camera>();
        renderer.ContentRoot = content;
        renderer.ParticleRoots.Add(content);
        warmUp.SetActive(true);

        RunFrames(2);
        Assert.False(content.IsActive);
        RunFrames(1);
        Assert.Equal((10, 10), (playing.ParticleCount, resting.ParticleCount));
        RunFrames(4);
        Assert.False(warmUp.IsDestroyed);
        RunFrames(1);
        Assert.True(warmUp.IsDestroyed);
        Assert.Equal((0, 0), (playing.ParticleCount, resting.ParticleCount));
        Assert.Equal((true, false), (playing.IsPlaying, resting.IsPlaying));
        Assert.Equal(Vector3.Zero, playing.Owner.Position);
    }

    [Fact]
    public void Camera_settings_have_the_last_word_while_a_scene_starts()
    {
        var o = new SceneObject("Camera");
        o.SetActive(false);
        var camera = o.Add<Camera>();
        o.Add<CameraSettings>().Camera = camera;
        o.SetActive(true);
        RunFrames(1);
        Assert.Equal(ClearFlags.Nothing, camera.ClearFlags);
        camera.ClearFlags = ClearFlags.Color;
        RunFrames(10);
        Assert.Equal(ClearFlags.Color, camera.ClearFlags);
        RunFrames(10);
        Assert.Equal(ClearFlags.Nothing, camera.ClearFlags);
    }

    [Fact]
    public void An_animated_order_reaches_the_group_and_those_above_once()
    {
        var above = new SceneObject("Above");
        var listener = above.Add<Listener>();
        var o = new SceneObject("Group", above);
        o.SetActive(false);
        var group = o.Add<SortingGroup>();
        group.SortingLayer = 2;
        var proxy = o.Add<SortingGroupAnimationProxyV2>();
        proxy.SortingGroup = group;
        o.SetActive(true);
        proxy.OnLateUpdate();
        Assert.Equal(2, group.SortingLayer);

        (proxy.LayerIndex, proxy.OrderInLayer) = (2, 7);
        proxy.OnLateUpdate();
        proxy.OnLateUpdate();
        Assert.Equal((2, 7), (group.SortingLayer, group.SortingOrder));
        Assert.Equal(1, listener.Calls);
    }

    [Fact]
    public void Points_are_transformed_with_perspective()
    {
        var src = new Vector3[5000];
        for (int i = 0; i < src.Length; i++) src[i] = new Vector3(i, -i, 1);
        var dst = new Vector3[src.Length];
        var job = new VertexTransformJob();
        job.Schedule(src, Matrix4x4.Identity with { M44 = 2 }, dst);
        job.Complete();
        for (int i = 0; i < src.Length; i++) Assert.Equal(src[i] / 2, dst[i]);
        Assert.Throws<ArgumentException>(() => job.Schedule(src, Matrix4x4.Identity, new Vector3[1]));
    }

    [Fact]
    public void Only_what_is_drawn_has_a_layout_to_write_down()
    {
        var o = new SceneObject("Particles");
        var logger = o.Add<ParticleVertexAttributesLogger>();
        logger.Log();
        Assert.Equal("Mesh not found", TakeProblem());
        o.Add<ParticleSystem>();
        logger.Log();
    }

    static ParticleSystem AddParticles(SceneObject parent, bool playOnEnable)
    {
        var system = new SceneObject("Particles", parent).Add<ParticleSystem>();
        system.PlayOnEnable = playOnEnable;
        system.OwnEffect().Emission.Enabled = false;
        return system;
    }

    sealed class Listener : Component, ISortingGroupListener
    {
        public int Calls { get; private set; }

        public void OnSortingLayerOrOrderChanged(SortingGroup group) => Calls++;
    }
}
