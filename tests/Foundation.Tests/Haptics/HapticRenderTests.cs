/*
 * Checks what a HapticTimeline renders to: waveforms for Android motors and JSON documents for
 * iOS. Text writes a waveform as "ms:amplitude" segments, where amplitude 0 is silence, and
 * Pattern takes the event list out of a document. The timelines are built in memory and rendered
 * through their Render property; the nested case also goes through an asset, whose name is used
 * for the documents.
 */
using System.Text.Json;
using Engine.Maths;
using Engine.Objects;
using Foundation.Haptics;

namespace Foundation.Tests.Haptics;

public sealed class HapticRenderTests : StorageTest
{
    /// <summary>
    /// Times are stretched by TimeScale, taps keep their 20 ms. With a scale of 2, the vibration at
    /// 0.05 s starts at 100 ms and lasts 40, and the tap at 0.1 s starts at 200, so 60 ms of
    /// silence lie between. Overlapping events add up and are capped at 255. In the series, a Count
    /// of 1 still gives two taps, 100 ms apart: 20 of tap and 80 of silence, then the second one.
    /// In the last curve case the intensity drops to 0 at 0.1 s, so the segments end after 40 + 20
    /// + 40 ms.
    /// </summary>
    public static TheoryData<string, HapticTimeline, string> Waveforms => new()
    {
        { "a tap", Timeline(new HapticEvent()), "20:160" },
        { "two taps at once add up", Timeline(new HapticEvent(), new HapticEvent()), "20:255" },
        {
            "a held vibration waits for its time",
            Timeline(new HapticEvent { Type = HapticEventType.Continuous, Time = 0.1f, Duration = 0.5f, Intensity = 1 }),
            "100:0 500:186"
        },
        {
            "a stretched timeline has longer vibrations, but taps stay short",
            new HapticTimeline
            {
                TimeScale = 2,
                Events = [new() { Time = 0.1f },
                    new() { Type = HapticEventType.Continuous, Time = 0.05f, Duration = 0.02f, Intensity = 1 }],
            },
            "100:0 40:186 60:0 20:160"
        },
        {
            "a series has a tap at both of its ends",
            Timeline(new HapticEvent
            {
                Type = HapticEventType.TransientSeries, Duration = 0.1f, Count = 1, IntensityCurve = Curve.Straight(0, 1, 1, 0.5f)
            }),
            "20:160 80:0 20:61"
        },
        {
            "a curve shapes the whole, and a faint end is left out",
            new HapticTimeline
            {
                UseCurve = true,
                IntensityCurve = Curve.Steps((0, 1), (0.1f, 0)),
                Events = [new() { Type = HapticEventType.Continuous, Duration = 0.2f, Intensity = 1 },
                    new() { Time = 0.04f, Intensity = 0.5f }],
            },
            "40:186 20:255 40:186"
        },
        { "nothing", Timeline(), "" },
    };

    [Theory]
    [MemberData(nameof(Waveforms))]
    public void Timelines_become_segments_of_a_motor(string what, HapticTimeline timeline, string segments)
    {
        // The description just labels the case in the test results; this line gives the parameter
        // a use.
        Assert.NotEmpty(what);
        Assert.Equal(segments, string.Join(" / ", timeline.Render.Waveforms.Select(Text)));
        // A timeline without events renders to an empty text and must not count as valid.
        Assert.Equal(segments.Length > 0, timeline.Render.IsValid);
    }

    [Fact]
    public void A_timeline_within_another_starts_beside_it_after_a_silence()
    {
        var inner = DataAsset.Create<HapticTimelineAsset>("Inner");
        inner.Timeline.Events.Add(new HapticEvent { Intensity = 1 });
        var outer = DataAsset.Create<HapticTimelineAsset>("Boom");
        outer.Timeline = new HapticTimeline
        {
            TimeScale = 2,
            Events = [new(), new() { Type = HapticEventType.SubTimeline, Time = 0.5f, Intensity = 0.5f, SubHapticAsset = inner }],
        };
        // The inner timeline becomes a second waveform meant to start together with the first. Its
        // place at 0.5 s, stretched by 2, turns into 1000 ms of leading silence, and its tap is
        // weakened by the outer event's intensity of 0.5.
        Assert.Equal(["20:160 1000:0", "1000:0 20:70"], outer.Timeline.Render.Waveforms.Select(Text));
        Assert.True(outer.TryInitialize());
        // The first call has done the work, so a repeated one reports that there was nothing left
        // to do.
        Assert.False(outer.TryInitialize());
        Assert.Equal(["Boom_00", "Boom_01"], outer.Timeline.Render.AhapNames);
        // The document holds the delay as a start time in seconds, already stretched: 0.5 * 2 = 1.
        Assert.Equal(1, Pattern(outer.Timeline.Render.Ahaps[1])[0].GetProperty("Event").GetProperty("Time").GetSingle());
    }

    [Fact]
    public void Documents_hold_events_and_the_curves_that_matter()
    {
        // Values beyond the range are capped at 1: the intensity of 2 becomes 1 and is then scaled
        // to 0.8, and the curve's end point of 2 is written as 1. UseCurve is on, but just the
        // sharpness curve was set, so no intensity curve appears in the document.
        var timeline = new HapticTimeline
        {
            UseCurve = true,
            SharpnessCurve = Curve.Straight((0, 0), (0.5f, 2)),
            Events = [new(),
                new() { Type = HapticEventType.Continuous, Time = 0.5f, Duration = 0.25f, Sharpness = 0.25f, Intensity = 2 }],
        };
        var pattern = Pattern(timeline.Render.Ahaps[0]);
        Assert.Equal(
            [
                """{"Event":{"Time":0,"EventType":"HapticTransient","EventParameters":[{"ParameterID":"HapticIntensity","ParameterValue":0.72},{"ParameterID":"HapticSharpness","ParameterValue":0.9}]}}""",
                """{"Event":{"Time":0.5,"EventType":"HapticContinuous","EventDuration":0.25,"EventParameters":[{"ParameterID":"HapticIntensity","ParameterValue":0.8},{"ParameterID":"HapticSharpness","ParameterValue":0.25}]}}""",
                """{"ParameterCurve":{"ParameterID":"HapticSharpnessControl","Time":0,"ParameterCurveControlPoints":[{"Time":0,"ParameterValue":0},{"Time":0.5,"ParameterValue":1}]}}""",
            ],
            pattern.Select(static e => JsonSerializer.Serialize(e)));
    }

    static HapticTimeline Timeline(params HapticEvent[] events) => new() { Events = [.. events] };

    /// <summary>
    /// Pairs each duration with its amplitude. Zip stops at the shorter list, so surplus entries in
    /// either would not show up here.
    /// </summary>
    static string Text(HapticAndroidWaveform waveform) =>
        string.Join(" ", waveform.Timings.Zip(waveform.Amplitudes, static (ms, amplitude) => $"{ms}:{amplitude}"));

    static JsonElement[] Pattern(string document) =>
        [.. JsonDocument.Parse(document).RootElement.GetProperty("Pattern").EnumerateArray()];
}
