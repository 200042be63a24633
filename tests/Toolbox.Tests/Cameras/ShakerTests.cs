using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Foundation.Cameras;
using Foundation.Feedbacks;

namespace Toolbox.Tests.Cameras;

/// <summary>Each shaker moves an object below which the camera hangs.</summary>
public sealed class ShakerTests : StorageTest
{
    SceneObject m_mount = null!;
    Camera m_camera = null!;

    public ShakerTests()
    {
        Rng.Shared = new Rng(5);
        App.ContentFolder = Folder;
        RunFrames(1);
    }

    public static TheoryData<string, Action<Component>> Shakers => new()
    {
        { nameof(CameraShaker), static _ => new Feedback { ShakeMode = ShakeMode.Epic }.Play() },
        { nameof(CameraShakerV2), static s => ((CameraShakerV2)s).Shake(1, 1) },
        { nameof(CameraShakerV3), static s => ((CameraShakerV3)s).ShakeLarge(1) },
        { nameof(CameraShakerV4), static s => ((CameraShakerV4)s).ShakeSimple(1, 0.5f) },
    };

    [Theory]
    [MemberData(nameof(Shakers))]
    public void The_view_shakes_and_comes_to_rest(string kind, Action<Component> shake)
    {
        var shaker = Make(kind);
        shake(shaker);
        Assert.InRange(LargestOffset(20), 0.05f, 3);
        RunFrames(80);
        AssertRest();

        shake(shaker);
        RunFrames(3);
        Assert.NotEqual(Vector3.Zero, m_mount.LocalPosition);
        shaker.Enabled = false;
        AssertRest();
    }

    [Fact]
    public void A_weaker_shake_never_cuts_a_stronger_one_short()
    {
        var shaker = (CameraShaker)Make(nameof(CameraShaker));
        shaker.ShakeInstance(ShakeMode.Epic);
        Assert.Equal(0.3f * 0.7f * 0.75f * 15, m_mount.LocalPosition.Length(), 2);
        shaker.ShakeInstance(ShakeMode.Tiny);
        Assert.InRange(LargestOffset(5), 1, 3);
        Assert.Throws<ArgumentOutOfRangeException>(() => shaker.ShakeInstance((ShakeMode)9));
    }

    [Fact]
    public void Punches_multiply_and_leave_the_size_as_it_was()
    {
        var shaker = (CameraShaker)Make(nameof(CameraShaker));
        shaker.PunchSize(PunchSizeMode.Medium);
        shaker.PunchSize(PunchSizeMode.Medium);
        float largest = 0;
        for (int i = 0; i < 15; i++)
        {
            RunFrames(1);
            largest = Math.Max(largest, m_camera.OrthographicSize);
        }

        Assert.Equal(10 * MathF.Exp(0.8f), largest, 1f);
        Assert.Equal(10, m_camera.OrthographicSize);
    }

    [Fact]
    public void A_size_set_from_outside_is_what_the_modifiers_multiply()
    {
        Make(nameof(CameraShaker));
        var size = m_camera.Owner.Get<CameraSizeController>()!;
        var half = size.AddModifier(0.5f);
        Assert.Equal(5, m_camera.OrthographicSize);
        m_camera.OrthographicSize = 8;
        RunFrames(1);
        Assert.Equal(4, m_camera.OrthographicSize);
        size.RemoveModifier(half);
        Assert.Equal(8, m_camera.OrthographicSize);
    }

    [Fact]
    public void Requests_that_come_together_merge_and_the_least_important_gives_way()
    {
        var shaker = (CameraShakerV3)Make(nameof(CameraShakerV3));
        shaker.ShakeMedium(1);
        shaker.ShakeMedium(1);
        Assert.Equal(1, shaker.GetActiveShakeCount());
        var other = new ShakePreset { Priority = 4, Duration = 1 };
        for (int i = 0; i < 4; i++) shaker.ShakeCustom(other with { }, 1);
        Assert.Equal(0.5f, shaker.GetCurrentStackingMultiplier());
        shaker.ShakeEpic(1);
        Assert.Equal(5, shaker.GetActiveShakeCount());
        RunFrames(20);

        // By now the others are old enough to be replaced, but not by something of less importance.
        var last = shaker.AddContinuousShake(new ShakePreset(), 1, out _);
        Assert.Equal(6, shaker.GetActiveShakeCount());
        shaker.ShakeTiny(1);
        Assert.Equal(6, shaker.GetActiveShakeCount());
        shaker.ShakeEpic(5);
        Assert.Equal(6, shaker.GetActiveShakeCount());
        last.Dispose();
        last.Dispose();
        Assert.Equal(5, shaker.GetActiveShakeCount());
        Assert.InRange(LargestOffset(30), 0.3f, 1.5f * 10 / m_camera.OrthographicSize * 1.35f);
    }

    [Fact]
    public void Stress_is_capped_lasts_as_long_as_its_source_and_shakes_more_than_in_proportion()
    {
        var shaker = (CameraShakerV2)Make(nameof(CameraShakerV2));
        float little = OffsetWith(0.5f), much = OffsetWith(2), tooMuch = OffsetWith(50);
        Assert.True(much > 8 * little, $"{much} {little}");
        Assert.InRange(tooMuch, 0.5f * much, 2 * much);
        Assert.Contains("Cannot remove", Assert.Throws<ArgumentException>(() => shaker.RemoveContinuousShake(77)).Message);

        float OffsetWith(float stress)
        {
            using (shaker.AddContinuousShake(stress, out _))
            {
                RunFrames(60);
                return LargestOffset(120);
            }
        }
    }

    [Fact]
    public void Shakes_without_strength_or_duration_are_refused()
    {
        var shaker = (CameraShakerV4)Make(nameof(CameraShakerV4));
        shaker.ShakeSimple(0, 1);
        shaker.ShakeSimple(1, float.NaN);
        RunFrames(2);
        AssertRest();
        Assert.Equal(2, TakeProblems().Length);
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("decayCurve=\"0 0, 1 0\"", false)]
    public void Shared_shakes_fade_as_they_say(string fade, bool isSeen)
    {
        File.WriteAllText(
            PathOf("shake.xml"), $"<CameraShakeAsset><Args strength=\"1\" duration=\"0.5\" {fade}/></CameraShakeAsset>");
        ((CameraShakerV4)Make(nameof(CameraShakerV4))).Shake(Assets.Load<CameraShakeAsset>("shake").Args);
        Assert.Equal(isSeen, LargestOffset(20) > 0.05f);
    }

    Component Make(string kind)
    {
        string fields = kind == nameof(CameraShaker) ? "transform=\".\"" : "shakeTransform=\".\" camera=\"Camera\"";
        File.WriteAllText(PathOf("mount.xml"), $"""
            <Object>
              <{kind} {fields} cameraSizeController="Camera"/>
              <Object name="Camera"><Camera orthographicSize="10"/><CameraSizeController/></Object>
            </Object>
            """);
        m_mount = Assets.Load<SceneObject>("mount").Clone();
        m_camera = m_mount.GetBelow<Camera>()!;
        return m_mount.Components[0];
    }

    float LargestOffset(int frames)
    {
        float largest = 0;
        for (int i = 0; i < frames; i++)
        {
            RunFrames(1);
            largest = Math.Max(largest, m_mount.LocalPosition.Length());
        }

        return largest;
    }

    void AssertRest()
    {
        Assert.Equal(Vector3.Zero, m_mount.LocalPosition);
        Assert.Equal(Quaternion.Identity, m_mount.LocalRotation);
        Assert.Equal(Quaternion.Identity, m_camera.Owner.LocalRotation);
        Assert.Equal(10, m_camera.OrthographicSize);
    }
}
