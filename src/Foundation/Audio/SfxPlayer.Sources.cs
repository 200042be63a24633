using Engine.Audio;
using Engine.Objects;

namespace Foundation.Audio;

/// <summary>The pool of audio sources, created at the start. Each is free, playing a one-shot, or rented by a caller.</summary>
public sealed partial class SfxPlayer
{
    const int AudioSourcePoolSize = 32;

    /// <summary>Seconds between two checks for sources that have finished.</summary>
    const float ReleaseInterval = 0.25f;

    readonly List<AudioSource> m_sources = new(AudioSourcePoolSize);
    readonly List<AudioSource> m_playingSources = new(AudioSourcePoolSize);
    int m_sourceCount;
    bool m_isReleaseLoopRunning;

    /// <summary>How many sounds were dropped since the start because all sources were busy.</summary>
    public int LostSounds { get; private set; }

    /// <summary>Takes a source out of the pool until the returned value is disposed. The pool grows as needed.</summary>
    public DisposableAudioSource RentSource(out AudioSource source)
    {
        if (m_sources.Count == 0) AddSource();
        source = TakeSource();
        return new DisposableAudioSource(source);
    }

    public void ReturnSource(AudioSource source)
    {
        if (source == null) return;
        if (m_sources.Contains(source))
        {
            Log.Exception(new InvalidOperationException($"Source returned {source.Owner.Name} is already in the pool"));
            return;
        }

        source.Stop();
        Free(source);
    }

    /// <summary>Looks for sources that have finished if none is left, as a collapse uses up all between two checks.</summary>
    bool HasFreeSource()
    {
        if (m_sources.Count == 0) ReleaseStoppedSources();
        if (m_sources.Count > 0) return true;
        LostSounds++;
        return false;
    }

    void AddSource() => m_sources.Add(new SceneObject($"SfxPlayerSource_{++m_sourceCount:00}", Owner).Add<AudioSource>());

    AudioSource TakeSource()
    {
        var source = m_sources[^1];
        m_sources.RemoveAt(m_sources.Count - 1);
        return source;
    }

    void Free(AudioSource source)
    {
        (source.Clip, source.Volume, source.Pitch, source.IsLooping) = (null, 1, 1, false);
        m_sources.Add(source);
    }

    bool PlayInternal(AudioClip? clip, float volume, float pitch)
    {
        if (clip == null) return false;
        volume = Math.Min(m_globalAudioVolumeValue * volume * DefaultSfxVolumeMultiplier, 1);
        if (volume < LeastVolume) return false;
        var source = TakeSource();
        (source.Clip, source.Volume, source.Pitch) = (clip, volume, pitch);
        source.Play();
        m_playingSources.Add(source);
        if (m_isReleaseLoopRunning) return true;
        m_isReleaseLoopRunning = true;
        ReleaseSourceLoop().Forget();
        return true;
    }

    async Promise ReleaseSourceLoop()
    {
        await Promise.Yield();
        while (m_playingSources.Count > 0 && this != null)
        {
            ReleaseStoppedSources();
            await Promise.Wait(ReleaseInterval);
        }

        m_isReleaseLoopRunning = false;
    }

    void ReleaseStoppedSources()
    {
        for (int i = m_playingSources.Count - 1; i >= 0; i--)
        {
            var source = m_playingSources[i];
            if (source != null && source.IsPlaying) continue;
            m_playingSources.RemoveAt(i);
            if (source == null) continue;
            if (!m_sources.Contains(source)) Free(source);
            else Log.Exception(new InvalidOperationException($"Source {source.Owner.Name} is already in the pool"));
        }
    }
}
