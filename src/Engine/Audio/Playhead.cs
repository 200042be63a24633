namespace Engine.Audio;

/// <summary>The playback position in a clip, advanced by the mixer.</summary>
struct Playhead
{
    public AudioClip? Clip;

    /// <summary>Speed and pitch together; 1 is as recorded.</summary>
    public float Pitch;

    public bool IsLooping;

    /// <summary>In samples of the clip, with fraction.</summary>
    public double Position;

    /// <summary>Samples of the clip for each one that is mixed.</summary>
    public readonly double Speed => Pitch * Clip!.Frequency / AudioMixer.Frequency;

    /// <summary>Adds the clip to stereo samples, ramping from one volume to the other.</summary>
    /// <remarks>What isn't decoded yet is waited for in silence.</remarks>
    /// <returns>False once a clip that isn't repeated has ended.</returns>
    public bool Mix(Span<float> block, float from, float to)
    {
        var clip = Clip;
        if (clip == null) return true;
        int frames = block.Length / 2;
        float step = (to - from) / frames;
        double speed = Speed;
        short[] samples = clip.Samples;

        // The last sample that is there needs the next one beside it.
        int decoded = clip.DecodedLength;
        int end = decoded < clip.Length ? decoded - 1 : clip.Length;
        int right = clip.Channels > 1 ? 1 : 0;
        for (int i = 0; i < frames; i++)
        {
            if (Position >= end)
            {
                if (end < clip.Length) return true;
                if (!IsLooping || clip.Length == 0) return false;
                Position %= clip.Length;
            }

            int at = (int)Position;
            int next = at + 1 < clip.Length ? at + 1 : IsLooping ? 0 : at;
            float blend = (float)(Position - at);
            float gain = from + step * i;
            at *= clip.Channels;
            next *= clip.Channels;
            block[2 * i] += gain * Blend(samples[at], samples[next], blend);
            block[2 * i + 1] += gain * Blend(samples[at + right], samples[next + right], blend);
            Position += speed;
        }

        return true;
    }

    static float Blend(short a, short b, float blend) => (a + (b - a) * blend) * (1f / 32768);
}
