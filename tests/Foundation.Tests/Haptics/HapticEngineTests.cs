/*
 * Drives TalvenVibration and HapticPlayer as on iOS, with the test itself installed as the haptics
 * plugin. Calls that reach the plugin go through Note, which stores them with the number of frames
 * since the constructor finished. A test asks for a vibration, lets frames pass with Play, and
 * compares the list. This shows both what is handed to the engine and in which frame.
 */
using Engine.Loop;
using Engine.Objects;
using Foundation.Haptics;

namespace Foundation.Tests.Haptics;

/// <summary>Phones whose engine is given documents and single taps. The test class is the fake engine.</summary>
public sealed class HapticEngineTests : RuntimeTest, IHapticsPlugin
{
    readonly List<string> m_calls = [];
    int m_firstFrame;

    public HapticEngineTests()
    {
        ApplicationUtility.IsIOS = true;
        NativePlugins.Haptics = this;
        Play(0.1f);
        m_firstFrame = Time.Frame;
    }

    public bool HasVibrator { get; set; } = true;

    public bool HasHapticsSupport { get; set; } = true;

    /// <summary>Frames last 16.7 ms: what is due at 40 ms comes in the third.</summary>
    [Theory]
    [InlineData("", "0 tap 0.4 1")]
    [InlineData("0 1 0.5, 40 0.25 2, 0 -1 0", "0 tap 0.8 0.5, 2 tap 0.2 1, 2 tap 0 0")]
    public void A_preset_is_a_tap_or_a_script(string script, string calls)
    {
        // Intensity is scaled by 0.8, so 0.5 becomes 0.4. A script entry is a time, an intensity
        // and a sharpness: "40 0.25 2" gives 0.2 with the sharpness capped at 1, and the negative
        // intensity becomes 0. The last entry's time of 0 doesn't lead back to the start; it
        // follows in the same frame.
        TalvenVibration.Vibrate(new VibrationPreset { IOSIntensity = 0.5f, IOSSharpness = 1, IOSScript = script });
        Play(0.2f);
        Assert.Equal(calls, string.Join(", ", m_calls));
    }

    [Fact]
    public void Documents_are_handed_over_once_and_start_a_frame_apart()
    {
        var tap = DataAsset.Create<HapticTimelineAsset>("Tap");
        tap.Timeline.Events.Add(new HapticEvent());
        var boom = DataAsset.Create<HapticTimelineAsset>("Boom");
        // The nested timeline gets a document of its own, so one asset yields Boom_00 and Boom_01.
        // The preset's script is not parsed when an asset is present; "ignored" would be no valid
        // one.
        boom.Timeline.Events.AddRange(
            [new HapticEvent(), new HapticEvent { Type = HapticEventType.SubTimeline, SubHapticAsset = tap }]);
        var preset = new VibrationPreset { HapticTimelineAsset = boom, IOSScript = "ignored" };

        TalvenVibration.Vibrate(preset);
        Play(0.2f);
        Assert.Equal(["0 register Boom_00 Boom_01", "0 play Boom_00", "1 play Boom_01"], m_calls);
        m_calls.Clear();
        TalvenVibration.Vibrate(preset);
        // Comes before the next frame, so the second document, due one frame after the first, is
        // never played. The documents aren't registered again either.
        HapticPlayer.StopAll();
        Play(0.1f);
        Assert.Equal(["play Boom_00", "stop"], m_calls.Select(static call => call[(call.IndexOf(' ') + 1)..]));
    }

    [Fact]
    public void Damaged_scripts_and_missing_engines_are_named()
    {
        // An entry needs three numbers; two are rejected with an exception instead of being played
        // in part.
        Assert.Throws<FormatException>(static () => TalvenVibration.Vibrate(new VibrationPreset { IOSScript = "1 2" }));
        HasHapticsSupport = false;
        TalvenVibration.VibrateDebug();
        Assert.Equal(["No haptics support."], TakeProblems());
        TalvenVibration.SetEnabled(false);
        TalvenVibration.VibrateDebug();
        HapticPlayer.Click();
        Assert.Empty(m_calls);
    }

    void IHapticsPlugin.Register(HapticTimelineRender render) => Note("register " + string.Join(" ", render.AhapNames));

    void IHapticsPlugin.Play(string ahapName, float intensity) => Note("play " + ahapName);

    void IHapticsPlugin.Tap(float intensity, float sharpness) => Note($"tap {intensity:0.##} {sharpness:0.##}");

    void IHapticsPlugin.Click() => Note("click");

    void IHapticsPlugin.Stop() => Note("stop");

    /// <summary>
    /// Frames are counted from the end of the constructor, so expectations don't depend on how many
    /// ran during the set-up.
    /// </summary>
    void Note(string call) => m_calls.Add($"{Time.Frame - m_firstFrame} {call}");
}
