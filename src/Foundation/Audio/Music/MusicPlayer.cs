using Engine.Audio;
using Engine.Objects;
using Foundation.Timing;
using Foundation.Tweening;

namespace Foundation.Audio;

/// <summary>One of the two voices between which the <see cref="MusicService"/> fades.</summary>
sealed class MusicPlayer : Component
{
    const float LeastVolume = 0.001f;

    AudioSource m_audioSource = null!;
    RuntimeClipEntry? m_currentEntry;

    /// <summary>How far it is faded in, from 0 to 1.</summary>
    float m_volume;

    /// <summary>Silent, with the piece kept where it was.</summary>
    bool m_isPaused;

    /// <summary>A piece that plays once must not start again after its end.</summary>
    bool m_hasStarted;

    /// <summary>The time of the audio clock at which the piece will be over.</summary>
    public double EndsAt => m_audioSource.EndsAt;

    public override void OnCreate()
    {
        m_audioSource = Owner.Add<AudioSource>();
        m_audioSource.IgnoresOutput = true;
        m_audioSource.Volume = 0;
    }

    public Promise FadeInAsync(RuntimeClipEntry entry, float duration, JTEase ease, bool loop)
    {
        Take(entry, loop);
        m_audioSource.Volume = 0;
        m_hasStarted = MusicService.Instance.GetVolume() > LeastVolume;
        if (m_hasStarted) Begin();
        return AnimateVolumeAsync(0, 1, duration, ease);
    }

    public async Promise FadeOutAsync(float duration, JTEase ease)
    {
        if (m_currentEntry == null) return;
        if (m_audioSource.IsPlaying) await AnimateVolumeAsync(m_volume, 0, duration, ease);
        Clear();
    }

    /// <summary>Begins at full volume, at an exact time of the audio clock.</summary>
    public void PlayScheduled(RuntimeClipEntry entry, double clock)
    {
        Take(entry, loop: true);
        m_volume = 1;
        m_hasStarted = true;
        m_audioSource.Volume = MusicService.Instance.GetVolume() * entry.Volume;
        m_audioSource.PlayAt(clock);
    }

    /// <returns>False while the piece is still silent.</returns>
    public bool TryGetRemainingSeconds(out double remaining)
    {
        remaining = 0;
        if (m_currentEntry == null || m_isPaused || !m_hasStarted) return false;
        remaining = m_audioSource.EndsAt - AudioMixer.Clock;
        return true;
    }

    public void StopIfFinished()
    {
        if (m_currentEntry != null && !m_audioSource.IsLooping && !m_audioSource.IsPlaying && !m_isPaused) Clear();
    }

    /// <summary>Brings the voice in line with the settings. Inaudible music stands still and goes on from there.</summary>
    public void UpdateVolume()
    {
        if (m_currentEntry == null) return;
        float volume = MusicService.Instance.GetVolume() * m_volume * m_currentEntry.Volume;
        m_audioSource.Volume = volume;
        if (volume > LeastVolume) Start();
        else if (volume < LeastVolume && m_audioSource.IsPlaying)
        {
            m_audioSource.Pause();
            m_isPaused = true;
        }
    }

    void Start()
    {
        if (m_isPaused)
        {
            m_audioSource.Resume();
            m_isPaused = false;
        }
        else if (!m_audioSource.IsPlaying && (m_audioSource.IsLooping || !m_hasStarted))
        {
            Begin();
            m_hasStarted = true;
        }
    }

    void Begin()
    {
        var entry = m_currentEntry!.Entry;
        m_audioSource.PlayAt(AudioMixer.Clock, entry.Resumes ? entry.ResumePosition : 0);
    }

    void Take(RuntimeClipEntry entry, bool loop)
    {
        m_currentEntry = entry;
        m_isPaused = false;
        m_audioSource.Clip = entry.AudioClip;
        m_audioSource.IsLooping = loop;
    }

    void Clear()
    {
        if (m_hasStarted && m_currentEntry is { Entry.Resumes: true })
            m_currentEntry.Entry.ResumePosition = m_audioSource.SamplePosition;
        m_audioSource.Stop();
        m_audioSource.Clip = null;
        m_currentEntry = null;
        m_isPaused = false;
    }

    async Promise AnimateVolumeAsync(float from, float to, float duration, JTEase ease)
    {
        for (float passed = 0; passed < duration; passed += TimeUtility.ClampedDeltaTime)
        {
            m_volume = float.Lerp(from, to, Math.Clamp(JTNativeEaseFunctions.Evaluate(ease, passed / duration), 0, 1));
            UpdateVolume();
            await Promise.Yield();
        }

        m_volume = to;
        UpdateVolume();
    }
}
