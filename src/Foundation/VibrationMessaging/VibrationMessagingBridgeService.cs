/*
 * Turns messages from the messaging client into haptic playback. The service listens to the admin
 * mode setting, and the first time that turns on, Initialize registers one handler for each of
 * three message types. Each handler reads its JSON payload, and the timeline handlers also check
 * the render before they hand it to the player. Read and Check reject input by throwing, which the
 * wrapper made in On turns into a log entry.
 */
using System.Text.Json;
using Engine.Objects;
using Foundation.DeviceMessaging;
using Foundation.Haptics;

namespace Foundation.VibrationMessaging;

/// <summary>Plays what a designer sends from the haptics tool, to be felt on a real device. It listens in admin mode.</summary>
public sealed class VibrationMessagingBridgeService : Service<VibrationMessagingBridgeService>
{
    /// <summary>All plays begin at once, so a mistyped number must not freeze the game.</summary>
    internal const int MaxPlays = 100;

    const string TimelineName = "HapticTimelineBroadcast";

    /// <summary>
    /// The converter is needed wherever a payload holds a curve, which is sent as a plain array of
    /// keys.
    /// </summary>
    static readonly JsonSerializerOptions s_json = new() { Converters = { new CurveJsonConverter() } };
    static bool s_isInitialized;

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        Config.AddListener<bool>(MessagingClientService.AdminModeKey, static (_, isOn) =>
        {
            if (isOn) Initialize();
        });
    }

    /// <summary>From here on messages are played until the program ends.</summary>
    public static void Initialize()
    {
        // Admin mode can be switched off and on again; without this guard each message would then
        // get a second handler and play twice.
        if (s_isInitialized) return;
        s_isInitialized = true;
        On("PlayVibration", "vibration", PlayVibration);
        On("PlayHapticTimeline", "haptic timeline", PlayTimeline);
        On("PlayHapticTimelineExhaustive", "haptic timeline", PlayTimelineOften);
    }

    /// <summary>
    /// The catch keeps a bad payload from throwing into the messaging client, so later messages
    /// still play.
    /// </summary>
    static void On(string messageType, string what, Action<string> play) => MessagingClient.On(messageType, message =>
    {
        Log.Message(messageType + " message received");
        try { play(message.Payload); }
        catch (Exception e) { Log.Error($"Failed to play {what}: {e.Message}"); }
    });

    static void PlayVibration(string payload)
    {
        // References to other assets that the message may carry are dropped before playing.
        var preset = Read<VibrationPreset>(payload);
        (preset.CopyFrom, preset.HapticTimelineAsset) = (null, null);
        TalvenVibration.Vibrate(preset);
    }

    static void PlayTimeline(string payload)
    {
        var asset = DataAsset.Create<HapticTimelineAsset>(TimelineName);
        asset.Timeline = new HapticTimeline(Check(Read<HapticTimelineRender>(payload)));
        HapticPlayer.PlayTimeline(asset, 1);
    }

    static void PlayTimelineOften(string payload)
    {
        var message = Read<ExhaustiveHapticMessage>(payload);
        var render = Check(message.Render);
        // One name per entry by its index, so two give HapticTimelineBroadcast_00 and
        // HapticTimelineBroadcast_01. They must be set before the render is registered below.
        render.AhapNames = [.. render.Ahaps.Select(static (_, i) => $"{TimelineName}_{i:00}")];
        if (ApplicationUtility.IsIOS) NativePlugins.Haptics?.Register(render);
        // A count of 250 plays 100 times; zero or less plays nothing.
        int count = Math.Min(message.Count, MaxPlays);
        Log.Message($"Playing haptic timeline {count} times");
        for (int i = 0; i < count; i++) HapticPlayer.PlayRender(render, 1);
    }

    /// <summary>
    /// The JSON literal null deserializes to null and is refused here, so callers get an object.
    /// </summary>
    static T Read<T>(string payload) =>
        JsonSerializer.Deserialize<T>(payload, s_json) ?? throw new InvalidDataException("the message is empty.");

    /// <summary>Validated here, since the haptic player's threads trust their input.</summary>
    static HapticTimelineRender Check(HapticTimelineRender? render)
    {
        if (render is not { IsValid: true }) throw new InvalidDataException("there is nothing to play.");
        foreach (var waveform in render.Waveforms)
        {
            // Three timings with two amplitudes are refused, as is a null waveform.
            if (waveform is not { Timings: not null, Amplitudes: not null }
                || waveform.Timings.Length != waveform.Amplitudes.Length)
                throw new InvalidDataException("a waveform needs as many amplitudes as timings.");
        }

        return render;
    }
}
