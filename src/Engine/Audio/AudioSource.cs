using Engine.Objects;

namespace Engine.Audio;

/// <summary>Plays one clip at a time, without spatial audio.</summary>
public sealed class AudioSource : Component
{
    readonly Voice m_voice = new();

    [Authored]
    public AudioClip? Clip
    {
        get => m_voice.Head.Clip;
        set
        {
            using var _ = AudioMixer.Enter();
            if (ReferenceEquals(m_voice.Head.Clip, value)) return;
            m_voice.Stop();
            m_voice.Head.Clip = value;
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
        get => m_voice.Head.Pitch;
        set => m_voice.Head.Pitch = Math.Clamp(value, 0, 8);
    }

    [Authored]
    public bool IsLooping
    {
        get => m_voice.Head.IsLooping;
        set => m_voice.Head.IsLooping = value;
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
    public int SamplePosition => (int)m_voice.Head.Position;

    /// <summary>
    /// The time of <see cref="AudioMixer.Clock"/> at which the clip will have been played. What begins then follows without a
    /// gap; now, if nothing plays.
    /// </summary>
    public double EndsAt
    {
        get
        {
            using var _ = AudioMixer.Enter();
            return (double)m_voice.EndsAt(AudioMixer.Now) / AudioMixer.Frequency;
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

    /// <summary>At an exact time of <see cref="AudioMixer.Clock"/>.</summary>
    /// <param name="from">The first sample of the clip to be heard.</param>
    public void PlayAt(double clock, int from = 0)
    {
        if (Clip == null) return;
        Clip.PrepareToPlay();
        using (AudioMixer.Enter())
        {
            m_voice.Begin(AudioMixer.SampleAt(clock));
            m_voice.Head.Position = Math.Clamp(from, 0, Clip.Length);
        }

        SoundCard.Wake();
    }

    public void Stop()
    {
        using var _ = AudioMixer.Enter();
        m_voice.Stop();
    }

    public void Pause()
    {
        using var _ = AudioMixer.Enter();
        m_voice.Pause(AudioMixer.Now);
    }

    public void Resume()
    {
        using var _ = AudioMixer.Enter();
        m_voice.Resume(AudioMixer.Now);
    }
}
