/*
 * Tests HapticPlayer against a fake motor whose Calls text lists each vibration as
 * milliseconds:amplitude and each stop. Waveforms play on other threads, so those tests wait until
 * the text is long enough before comparing it. Clicks and the pauses of timelines go by frames,
 * which RunFrames advances, while the length of a timeline goes by the manual clock.
 */
using Engine.Device;
using Engine.Loop;
using Engine.Objects;
using Foundation.Haptics;

namespace Foundation.Tests.Haptics;

public sealed class HapticPlayerTests : StorageTest
{
    readonly Motor m_motor = new();
    readonly ManualTimeProvider m_clock = new(DateTimeOffset.UnixEpoch);

    public HapticPlayerTests()
    {
        Time.Provider = m_clock;
        Platform.Vibrator = m_motor;
        RunFrames(2);
    }

    [Theory]
    [InlineData(1.5f, "1:160 1:255")]
    [InlineData(0.5f, "1:80 1:128")]
    [InlineData(0, "")]
    public void Segments_play_in_order_at_the_strength_asked_for(float intensity, string calls)
    {
        // Strength is capped at 1, so 1.5 leaves 160 and 255 as they are, while 0.5 gives 80 and
        // 127.5 rounded to 128. Segments of amplitude 0 reach the motor as no call, even with a
        // negative duration.
        HapticPlayer.PlayWaveform([1, 1, -5, 1], [160, 0, 0, 255], intensity);
        WaitFor(calls);
        Assert.Equal(calls, m_motor.Calls);
    }

    [Fact]
    public void Stopping_ends_what_plays_and_nothing_that_comes_later()
    {
        // A minute is long enough for StopAll to fall within the first segment. The second one,
        // 1:2, must then never be heard, while the waveform started afterwards plays normally.
        HapticPlayer.PlayWaveform([60_000, 1], [1, 2], 1);
        WaitFor("60000:1");
        HapticPlayer.StopAll();
        HapticPlayer.PlayWaveform([1], [3], 1);
        WaitFor("60000:1 stop 1:3");
        Assert.Equal("60000:1 stop 1:3", m_motor.Calls);
    }

    [Fact]
    public void A_timeline_pauses_and_is_felt_a_while_with_or_without_a_motor()
    {
        m_motor.IsPresent = false;
        var tap = DataAsset.Create<HapticTimelineAsset>("Tap");
        tap.Timeline.Events.Add(new HapticEvent { Type = HapticEventType.Continuous, Duration = 0.5f });
        HapticPlayer.PlayTimeline(tap, 1);
        // Right after the start the asset can't play again, and its timeline doesn't yet count as
        // an earlier one. Eight frames later both have changed.
        Assert.False(tap.CanPlay || HapticPlayer.IsEarlierTimelineStillPlaying);
        RunFrames(8);
        Assert.True(tap.CanPlay && HapticPlayer.IsEarlierTimelineStillPlaying);
        // The vibration lasts 0.5 s but counts as playing for longer: after the frames it is still
        // on at 0.74 s of clock time and over at 0.76 s, even without a motor.
        m_clock.Advance(TimeSpan.FromSeconds(0.74));
        Assert.True(HapticPlayer.IsEarlierTimelineStillPlaying);
        m_clock.Advance(TimeSpan.FromSeconds(0.02));
        Assert.False(HapticPlayer.IsEarlierTimelineStillPlaying);
        Assert.Equal("", m_motor.Calls);
    }

    [Fact]
    public void The_motor_rests_for_a_frame_between_two_clicks()
    {
        // Eight clicks are asked for and two felt: the second in a frame is dropped, and so are
        // both in the frame after a click.
        for (int frame = 0; frame < 4; frame++)
        {
            HapticPlayer.Click();
            HapticPlayer.Click();
            RunFrames(1);
        }

        Assert.Equal("20:90 20:90", m_motor.Calls);
        TalvenAndroidVibration.SetEnabled(false);
        HapticPlayer.Click();
        Assert.Equal("20:90 20:90", m_motor.Calls);
    }

    /// <summary>Waveforms play on threads of their own.</summary>
    void WaitFor(string calls) => Patience.Until(() => m_motor.Calls.Length >= calls.Length);
}
