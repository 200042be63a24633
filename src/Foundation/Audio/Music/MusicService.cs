using Engine.Objects;
using Foundation.Timing;

namespace Foundation.Audio;

/// <summary>
/// The background music. The base piece belongs to the player's current location; a screen can override it; and a short piece can
/// play once, after which the requested one follows without a gap.
/// </summary>
public sealed partial class MusicService :
    Service<MusicService>, IEventHandler<ChangeEvent<float>>, IEventHandler<ChangeEvent<bool>>
{
    /// <summary>Half the amplitude: -6 dB.</summary>
    const float DuckedVolume = 0.5f;
    const float DuckSeconds = 0.1f;
    const float UnduckSeconds = 0.5f;

    readonly VolumeFade m_scriptingVolume = new();
    readonly VolumeFade m_duckVolume = new();
    bool m_isDucked;
    float m_duckedUntil;
    bool m_hasFocus;

    /// <summary>Of all music, to leave room for sounds.</summary>
    [Authored] public float VolumeMultiplier { get; set; } = 0.9f;

    [Authored] public FloatVariable GlobalMusicVolume { get; set; } = null!;

    [Authored] public BoolVariable MusicEnabled { get; set; } = null!;

    [Authored] public List<MusicEntry> Entries { get; set; } = [];

    public override void OnCreate()
    {
        base.OnCreate();
        (m_idlePlayer, m_currentPlayer) = (MakePlayer(0), MakePlayer(1));
        m_hasFocus = true;
        GlobalMusicVolume.AddValueChangedListener(this, invokeImmediately: true);
        MusicEnabled.AddValueChangedListener(this, invokeImmediately: true);
    }

    public override void OnUpdate()
    {
        if (m_isDucked && TimeUtility.UnscaledTime >= m_duckedUntil)
        {
            m_isDucked = false;
            m_duckVolume.MoveTo(1, UnduckSeconds);
        }

        bool isScripted = m_scriptingVolume.Advance(TimeUtility.ClampedDeltaTime);
        if (m_duckVolume.Advance(TimeUtility.UnscaledDeltaTime) || isScripted) UpdateVolume();
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        m_hasFocus = hasFocus;
        UpdateVolume();
    }

    /// <summary>The volume factor from the settings; 0 while the window has no focus.</summary>
    public float GetVolume() => m_hasFocus && MusicEnabled.Value
        ? VolumeMultiplier * GlobalMusicVolume.Value * m_scriptingVolume.Value * m_duckVolume.Value
        : 0;

    public void SetScriptingVolume(float volume)
    {
        m_scriptingVolume.Set(volume);
        UpdateVolume();
    }

    /// <summary>Completes at once; the fade runs on.</summary>
    public Promise AnimateScriptingVolume(float volume, float duration)
    {
        m_scriptingVolume.MoveTo(volume, duration);
        return Promise.Resolved();
    }

    public void StopScriptingVolumeAnimation() => m_scriptingVolume.Stop();

    /// <summary>Ducks the music for that many seconds, to let a jingle through.</summary>
    public void Duck(float seconds)
    {
        m_isDucked = true;
        m_duckedUntil = Math.Max(m_duckedUntil, TimeUtility.UnscaledTime + seconds);
        m_duckVolume.MoveTo(DuckedVolume, DuckSeconds);
    }

    void IEventHandler<ChangeEvent<float>>.OnEventReceived(ref ChangeEvent<float> change) => UpdateVolume();

    void IEventHandler<ChangeEvent<bool>>.OnEventReceived(ref ChangeEvent<bool> change) => UpdateVolume();

    static MusicPlayer MakePlayer(int number)
    {
        var o = new SceneObject($"MusicPlayer_{number}");
        Scenes.KeepAcrossLoads(o);
        return o.Add<MusicPlayer>();
    }

    void UpdateVolume()
    {
        m_idlePlayer.UpdateVolume();
        m_currentPlayer.UpdateVolume();
    }
}
