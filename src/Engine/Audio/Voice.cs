namespace Engine.Audio;

/// <summary>One clip being played. The game's thread changes it, the mixer's thread reads and moves it, both under the mixer's lock.</summary>
sealed class Voice
{
    public AudioClip? Clip;
    public float Volume = 1;
    public float Pitch = 1;
    public bool IsLooping;
    public bool IsPlaying;
    public bool IsPaused;

    /// <summary>Plays on at full strength whatever the game's volume, and while the game is silenced.</summary>
    public bool IgnoresOutput;

    /// <summary>The sample of the mixer's clock at which the voice begins.</summary>
    public long StartsAt;

    /// <summary>In samples of the clip, with fraction.</summary>
    public double Position;

    /// <summary>The volume at the end of the last block, from which the next one glides: jumps would click.</summary>
    float m_heard;

    public void Begin(long startsAt)
    {
        (Position, StartsAt, IsPlaying, IsPaused) = (0, startsAt, true, false);
        m_heard = -1;
    }

    /// <summary>Adds the voice to a block of stereo samples that begins at the given time.</summary>
    public void Mix(Span<float> block, long time, float outputVolume)
    {
        var clip = Clip;
        if (!IsPlaying || IsPaused || clip == null || clip.Samples is not { } samples) return;
        int frames = block.Length / 2;
        int first = (int)Math.Clamp(StartsAt - time, 0, frames);
        if (first == frames) return;

        float volume = Math.Min(Volume, 1) * (IgnoresOutput ? 1 : outputVolume);
        float from = m_heard < 0 ? volume : m_heard;
        float step = (volume - from) / (frames - first);
        m_heard = volume;
        double advance = Pitch * clip.Frequency / AudioMixer.Frequency;
        int right = clip.Channels > 1 ? 1 : 0;
        for (int i = first; i < frames; i++)
        {
            if (Position >= clip.Length && !Wrap(clip)) return;
            int at = (int)Position;
            int next = at + 1 < clip.Length ? at + 1 : IsLooping ? 0 : at;
            float blend = (float)(Position - at);
            float gain = from + step * (i - first);
            at *= clip.Channels;
            next *= clip.Channels;
            block[2 * i] += gain * Blend(samples[at], samples[next], blend);
            block[2 * i + 1] += gain * Blend(samples[at + right], samples[next + right], blend);
            Position += advance;
        }
    }

    static float Blend(short a, short b, float blend) => (a + (b - a) * blend) * (1f / 32768);

    /// <summary>False at the end of a clip that isn't repeated.</summary>
    bool Wrap(AudioClip clip)
    {
        if (IsLooping && clip.Length > 0)
        {
            Position %= clip.Length;
            return true;
        }

        IsPlaying = false;
        Position = 0;
        return false;
    }
}
