using Engine.Device;
using Foundation.DeviceMessaging;
using Foundation.Tests.Haptics;
using Foundation.VibrationMessaging;

namespace Foundation.Tests.VibrationMessaging;

public sealed class VibrationMessagingBridgeTests : RuntimeTest
{
    const string Render = """{"Ahaps":["a","b"],"Waveforms":[{"Timings":[1],"Amplitudes":[7]}]}""";

    readonly Motor m_motor = new();

    public VibrationMessagingBridgeTests()
    {
        Platform.Vibrator = m_motor;
        Play(1);
    }

    [Fact]
    public void Messages_are_played_from_the_first_time_that_admin_mode_is_on()
    {
        var service = Start<VibrationMessagingBridgeService>();
        service.OnLateCreate();
        Vibrate("""{"AndroidPost26Duration":1,"AndroidPost26Amplitude":5}""");
        Assert.Equal("", m_motor.Calls);

        foreach (bool isOn in new[] { true, false, true }) Config.Set(MessagingClientService.AdminModeKey, isOn);
        Vibrate("""
            {"AndroidPost26Duration":2,"AndroidPost26Amplitude":5,"CopyFrom":{"AndroidPost26Duration":9},
              "IntervalCurve":[{"Time":0,"Value":65}]}
            """);
        Assert.Equal("2:5", m_motor.Calls);
    }

    [Theory]
    [InlineData("PlayHapticTimeline", Render, 1)]
    [InlineData("PlayHapticTimelineExhaustive", $$"""{"Render":{{Render}},"Count":4}""", 4)]
    [InlineData("PlayHapticTimelineExhaustive", $$"""{"Render":{{Render}},"Count":0}""", 0)]
    [InlineData("PlayHapticTimelineExhaustive", $$"""{"Render":{{Render}},"Count":2000000000}""",
        VibrationMessagingBridgeService.MaxPlays)]
    public void Timelines_play_as_often_as_asked_within_reason(string type, string payload, int plays)
    {
        VibrationMessagingBridgeService.Initialize();
        MessagingClient.Deliver(new Message(type, payload));
        RunUntil(() => m_motor.Calls.Split(' ', StringSplitOptions.RemoveEmptyEntries).Length >= plays);
        Assert.All(m_motor.Calls.Split(' ', StringSplitOptions.RemoveEmptyEntries), c => Assert.Equal("1:7", c));
    }

    [Theory]
    [InlineData("PlayVibration", "{broken", "Failed to play vibration: ")]
    [InlineData("PlayVibration", """{"RepeatMode":9}""", "Failed to play vibration: ")]
    [InlineData("PlayHapticTimeline", "null", "Failed to play haptic timeline: ")]
    [InlineData("PlayHapticTimeline", """{"Ahaps":["a"],"Waveforms":[{"Timings":[1,2],"Amplitudes":[7]}]}""",
        "Failed to play haptic timeline: ")]
    [InlineData("PlayHapticTimelineExhaustive", """{"Count":3}""", "Failed to play haptic timeline: ")]
    public void What_cannot_be_played_is_reported_and_the_next_message_is_heard(string type, string payload, string problem)
    {
        VibrationMessagingBridgeService.Initialize();
        MessagingClient.Deliver(new Message(type, payload));
        Assert.Contains(problem, Assert.Single(TakeProblems()));
        Vibrate("""{"AndroidPost26Duration":2,"AndroidPost26Amplitude":5}""");
        Assert.Equal("2:5", m_motor.Calls);
    }

    static void Vibrate(string payload) => MessagingClient.Deliver(new Message("PlayVibration", payload));
}
