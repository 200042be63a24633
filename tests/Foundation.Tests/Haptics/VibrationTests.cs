using Engine.Device;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Foundation.Haptics;

namespace Foundation.Tests.Haptics;

public sealed class VibrationTests : StorageTest
{
    readonly Motor m_motor = new();
    readonly ManualTimeProvider m_clock = new(DateTimeOffset.UnixEpoch);

    public VibrationTests()
    {
        Time.Provider = m_clock;
        Platform.Vibrator = m_motor;
        RunFrames(2);
    }

    public static TheoryData<VibrationPreset, int[]> Repeats => new()
    {
        { new() { RepeatMode = TalvenVibration.RepeatMode.None }, [0] },
        { new() { RepeatMode = TalvenVibration.RepeatMode.FixedCount, FixedCount = 3 }, [0, 70, 140] },
        { new() { RepeatMode = TalvenVibration.RepeatMode.FixedCount, FixedCount = -1 }, [0] },
        {
            new()
            {
                RepeatMode = TalvenVibration.RepeatMode.IntervalCurve, IntervalCurve = Curve.Straight(0, 50, 1, 150),
                IntervalCurveDefaultDurationMs = 200,
            },
            [0, 50, 130, 250]
        },
        { new() { RepeatMode = TalvenVibration.RepeatMode.IntervalCurve, IntervalCurveDefaultDurationMs = 0 }, [0, 70] },
    };

    /// <summary>Frames of 10 ms: what is due at 65 ms comes at 70.</summary>
    [Theory]
    [MemberData(nameof(Repeats))]
    public void Presets_repeat_at_their_intervals(VibrationPreset preset, int[] times)
    {
        TalvenVibration.Vibrate(preset);
        var heard = new List<int>();
        int count = 0;
        for (int ms = 0; ms <= 500; ms += 10)
        {
            int now = m_motor.Calls.Split("9:220").Length - 1;
            if (now > count) heard.Add(ms);
            count = now;
            RunFrames(1);
        }

        Assert.Equal(times, heard);
    }

    [Theory]
    [InlineData("1, 1\t2 0.5\n\r2,-0.1 1.9 1.2", "1:255 2:128 1:255")]
    [InlineData(",", "")]
    public void A_script_replaces_the_single_push(string script, string calls)
    {
        TalvenVibration.Vibrate(new VibrationPreset { AndroidPost26Script = script });
        Patience.Until(() => m_motor.Calls.Length >= calls.Length);
        Assert.Equal(calls, m_motor.Calls);
    }

    [Fact]
    public void Damaged_scripts_and_circles_of_copies_are_named()
    {
        TalvenVibration.Vibrate(new VibrationPreset { AndroidPost26Script = "30" });
        Assert.Equal(["Invalid APost26 script format (1): 30"], TakeProblems());
        Assert.Throws<FormatException>(static () => TalvenVibration.Vibrate(new VibrationPreset { AndroidPost26Script = "1 x" }));

        var last = DataAsset.Create<VibrationPreset>("last");
        var preset = last;
        for (int i = 0; i < 9; i++) preset = new VibrationPreset { CopyFrom = preset };
        Assert.Same(last, preset.Resolve());
        last.CopyFrom = preset;
        Assert.Contains("Cyclic dependency in vibration preset", Assert.Throws<InvalidOperationException>(preset.Resolve).Message);
        Assert.Equal("", m_motor.Calls);
    }

    [Fact]
    public void A_push_can_lie_between_two_presets()
    {
        var weak = new VibrationPreset { AndroidPost26Duration = 10, AndroidPost26Amplitude = 0 };
        TalvenVibration.VibrateInterpolate(
            weak, new VibrationPreset { AndroidPost26Duration = 15, AndroidPost26Amplitude = 255, CopyFrom = null }, 0.5f);
        Assert.Equal("12:128", m_motor.Calls);
    }

    /// <summary>The pauses of the script: 30 ms, then 20 ms after a push of 10 ms.</summary>
    [Theory]
    [InlineData("", "35:1")]
    [InlineData("30 10, 20 40", "10:1 40:1")]
    public void A_motor_of_one_strength_has_values_of_its_own(string script, string calls)
    {
        m_motor.HasAmplitudeControl = false;
        TalvenVibration.Vibrate(new VibrationPreset { AndroidPre26Script = script });
        HapticPlayer.Click();
        RunFrames(20);
        Assert.Equal(calls, m_motor.Calls);
        Assert.Throws<FormatException>(static () => TalvenVibration.Vibrate(new VibrationPreset { AndroidPre26Script = "1" }));
    }

    void RunFrames(int count)
    {
        for (int i = 0; i < count; i++)
        {
            m_clock.Advance(TimeSpan.FromMilliseconds(10));
            FrameLoop.RunFrame(0.01);
        }
    }
}
