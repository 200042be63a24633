using Engine.Objects;

namespace Engine.Audio;

/// <summary>Plays one clip at a time. Sound has no place in the world: everything is heard alike.</summary>
public sealed class AudioSource : Component
{
    readonly Voice m_voice = new();

    [Authored]
    public AudioClip? Clip
    {
        get => m_voice.Clip;
        set
        {
            using var _ = AudioMixer.Enter();
            if (ReferenceEquals(m_voice.Clip, value)) return;
            m_voice.Clip = value;
            m_voice.IsPlaying = false;
            m_voice.Position = 0;
        }
    }

    /// <summary>Above 1 it plays as 1.</summary>
    [Authored]
    public float Volume
    {
        get => m_voice.Volume;
        set => m_voice.Volume = Math.Max(value, 0);
    }

    /// <summary>Speed and pitch together; 1 is as recorded.</summary>
    [Authored]
    public float Pitch
    {
        get => m_voice.Pitch;
        set => m_voice.Pitch = Math.Clamp(value, 0, 8);
    }

    [Authored]
    public bool IsLooping
    {
        get => m_voice.IsLooping;
        set => m_voice.IsLooping = value;
    }

    /// <summary>For music: neither the game's volume nor its pause touch it.</summary>
    [Authored]
    public bool IgnoresOutput
    {
        get => m_voice.IgnoresOutput;
        set => m_voice.IgnoresOutput = value;
    }

    [Authored] public bool PlaysOnEnable { get; set; }

    /// <summary>False while paused, and after the end.</summary>
    public bool IsPlaying => m_voice.IsPlaying && !m_voice.IsPaused;

    /// <summary>In samples of the clip; 0 after the end.</summary>
    public int SamplePosition
    {
        get => (int)m_voice.Position;
        set
        {
            using var _ = AudioMixer.Enter();
            m_voice.Position = m_voice.Clip != null ? Math.Clamp(value, 0, m_voice.Clip.Length) : 0;
        }
    }

    public override void OnEnable()
    {
        AudioMixer.Add(m_voice);
        if (PlaysOnEnable) Play();
    }

    public override void OnDisable()
    {
        Stop();
        AudioMixer.Remove(m_voice);
    }

    /// <summary>From the start, now.</summary>
    public void Play() => PlayAt(AudioMixer.Clock);

    /// <summary>From the start, at an exact time of <see cref="AudioMixer.Clock"/>.</summary>
    public void PlayAt(double clock)
    {
        using var _ = AudioMixer.Enter();
        if (m_voice.Clip != null) m_voice.Begin(AudioMixer.SampleAt(clock));
    }

    public void Stop()
    {
        using var _ = AudioMixer.Enter();
        m_voice.IsPlaying = false;
        m_voice.Position = 0;
    }

    public void Pause() => m_voice.IsPaused = true;

    public void Resume() => m_voice.IsPaused = false;
}
