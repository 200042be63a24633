/*
 * Plays a Feedback with a sound, a camera shake and a haptic and checks which of them come
 * through. The sound is measured with Hear, shakes are collected from the CameraShakeRequested
 * event, and a haptic is recognised by its asset: after it has played, CanPlay is false for a
 * while. That pause has to run out before the same asset can be counted again.
 */
using Engine.Objects;
using Foundation.Cameras;
using Foundation.Feedbacks;
using Foundation.Haptics;
using Foundation.Tests.Audio;

namespace Foundation.Tests.Feedbacks;

public sealed class FeedbackTests : AudioTest
{
    readonly Feedback m_hit = new() { ShakeMode = ShakeMode.Tiny, Haptic = DataAsset.Create<HapticTimelineAsset>() };
    readonly List<(ShakeMode, float)> m_shakes = [];

    public FeedbackTests()
    {
        m_hit.Sfx = Sfx("", Clip(0.5f));
        Feedback.CameraShakeRequested += (mode, strength) => m_shakes.Add((mode, strength));
    }

    [Theory]
    [InlineData(0.5f, Feedback.All, 0.2f, true, true)]
    [InlineData(0.5f, Feedback.Type.Sfx, 0.2f, false, false)]
    [InlineData(1, Feedback.Type.CameraShake | Feedback.Type.Haptic, 0, true, true)]
    [InlineData(0, Feedback.All, 0, false, false)]
    [InlineData(float.NaN, Feedback.All, 0, false, false)]
    public void Only_what_is_asked_for_is_heard_and_felt(float strength, Feedback.Type types, float heard, bool felt, bool shaken)
    {
        // A strength of 0 or NaN plays nothing, even when all types are asked for.
        m_hit.Play(strength, types);
        Assert.Equal(heard, Hear());
        Assert.Equal(felt, !m_hit.Haptic!.CanPlay);
        Assert.Equal(shaken ? [(ShakeMode.Tiny, strength)] : [], m_shakes);
    }

    [Fact]
    public void Each_alternative_is_felt_as_often_as_the_first()
    {
        // A fixed seed makes the choices the same in each run, so the bounds below can't fail by
        // chance.
        Engine.Maths.Rng.Shared = new Engine.Maths.Rng(3);
        HapticTimelineAsset[] all =
            [m_hit.Haptic!, DataAsset.Create<HapticTimelineAsset>(), DataAsset.Create<HapticTimelineAsset>()];
        m_hit.AlternativeHaptics = [.. all[1..]];
        int[] counts = new int[3];
        for (int i = 0; i < 300; i++)
        {
            m_hit.Play(1, Feedback.Type.Haptic);
            for (int k = 0; k < 3; k++)
            {
                if (!all[k].CanPlay) counts[k]++;
            }

            // Lets the pause of the chosen asset end. Without it an asset from an earlier round
            // would still be unable to play and be counted again.
            RunFrames(7);
        }

        // With 300 plays and three assets, 100 each is the even share; the range allows a quarter
        // more or less.
        Assert.All(counts, static count => Assert.InRange(count, 75, 125));
    }

    [Fact]
    public void A_failure_is_logged_and_the_player_says_what_it_doesnt_have()
    {
        Feedback.CameraShakeRequested += static (_, _) => throw new InvalidOperationException("no");
        var player = new SceneObject("player").Add<FeedbackPlayer>();
        player.Feedback = m_hit;
        // The throwing handler joins the one from the constructor, and its exception is logged
        // rather than passed on to the caller. PlayMulti then finds an empty list and logs the
        // index.
        player.Play();
        player.PlayMulti(0);
        Assert.Equal(["no", "Invalid feedback index: 0. Count: 0"], TakeProblems());
    }
}
