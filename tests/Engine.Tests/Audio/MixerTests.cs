/*
 * Mixes sources without a sound device and checks the samples that come out. The constructor
 * connects the mixer and collects one channel of each mixed block in m_heard, whose indices
 * therefore count samples since the start or the last Clear. A default frame mixes 735 samples at
 * 44100 a second, and the tests derive their positions from that. Source and Tone supply clips of
 * constant strength, so a level in m_heard tells which sources were sounding.
 */
using Engine.Audio;
using Engine.Loop;
using Engine.Objects;

namespace Engine.Tests.Audio;

public sealed class MixerTests : EngineTest
{
    readonly List<float> m_heard = [];

    public MixerTests()
    {
        AudioMixer.Connect(openDevice: false);
        AudioMixer.Mixed += block =>
        {
            // Blocks hold the two channels in turn, so every second value is one channel.
            for (int i = 0; i < block.Length; i += 2) m_heard.Add(block[i]);
        };
    }

    [Fact]
    public void A_clip_ends_and_says_so()
    {
        var source = Source(Tone(4410, 0.5f));
        source.Play();
        RunFrames(3);
        Assert.True(source.IsPlaying);
        // Three frames of 735 samples make 2205, half the clip. The pause must leave that position
        // alone, and the four frames after it are one more than the rest needs.
        Assert.Equal(2205, source.SamplePosition);
        source.Pause();
        RunFrames(20);
        Assert.False(source.IsPlaying);
        Assert.Equal(2205, source.SamplePosition);
        source.Resume();
        RunFrames(4);
        Assert.False(source.IsPlaying);
        Assert.Equal(0, source.SamplePosition);
    }

    [Fact]
    public void A_follow_up_begins_on_the_very_sample_where_the_first_one_ends()
    {
        var first = Source(Tone(1000, 0.5f));
        var second = Source(Tone(1000, 0.25f));
        double start = AudioMixer.Clock + 0.01;
        first.PlayAt(start);
        second.PlayAt(start + 1000.0 / AudioMixer.Frequency);
        RunFrames(6);
        int begin = m_heard.FindIndex(s => s != 0);
        // 0.01 seconds are 441 samples, so the first tone fills 441 to 1440 and the second 1441 to
        // 2440. A gap or an overlap of one sample would break one of the levels below.
        Assert.Equal(441, begin);
        Assert.All(m_heard.GetRange(begin, 1000), s => Assert.Equal(0.5f, s, 3));
        Assert.All(m_heard.GetRange(begin + 1000, 1000), s => Assert.Equal(0.25f, s, 3));
        Assert.Equal(0, m_heard[begin + 2000]);
    }

    [Fact]
    public void The_end_of_a_clip_is_known_to_the_sample_and_moves_with_a_pause()
    {
        var first = Source(Tone(3000, 0.5f));
        var second = Source(Tone(3000, 0.25f));
        first.Play();
        RunFrames(2);
        // The second start is set from the end as known before the pause. Both sources pause for
        // the same time, so the two must still meet.
        second.PlayAt(first.EndsAt);
        first.Pause();
        second.Pause();
        RunFrames(5);
        first.Resume();
        second.Resume();
        m_heard.Clear();
        RunFrames(5);
        // After the pause the sound comes back softly, within a frame.
        int end = 3000 - 2 * 735;
        Assert.All(m_heard.GetRange(735, end - 735), s => Assert.Equal(0.5f, s, 3));
        Assert.All(m_heard.GetRange(end, 2000), s => Assert.Equal(0.25f, s, 3));
    }

    [Fact]
    public void What_is_broken_off_fades_instead_of_clicking()
    {
        var source = Source(Tone(44100, 0.5f));
        source.Play();
        RunFrames(1);
        source.Stop();
        RunFrames(1);
        source.Play();
        RunFrames(1);
        source.Pause();
        RunFrames(1);
        source.Resume();
        RunFrames(1);
        source.Clip = null;
        RunFrames(2);
        // Only the start of a sound may be abrupt.
        int steps = m_heard.Zip(m_heard.Skip(1)).Count(static s => MathF.Abs(s.Second - s.First) > 0.01f);
        Assert.Equal(1, steps);
        Assert.Equal(0, m_heard[^1]);
    }

    [Fact]
    public void A_loop_has_no_gap_and_pitch_shortens_it()
    {
        var source = Source(Tone(500, 0.5f));
        source.IsLooping = true;
        source.Play();
        RunFrames(10);
        Assert.DoesNotContain(m_heard, s => s < 0.49f);
        source.IsLooping = false;
        source.Pitch = 2;
        source.Play();
        m_heard.Clear();
        RunFrames(1);
        // At pitch 2 the 500 samples pass in 250, well within one frame.
        Assert.Equal(250, m_heard.Count(s => s != 0));
    }

    [Fact]
    public void Many_loud_sounds_never_clip_and_music_outlives_the_pause()
    {
        for (int i = 0; i < 12; i++) Source(Tone(44100, 0.9f)).Play();
        RunFrames(1);
        // Twelve tones of 0.9 add up to 10.8, yet the output has to stay below 0.944.
        Assert.True(m_heard.Max() is > 0.9f and < 0.944f);

        AudioMixer.IsPaused = true;
        var music = Source(Tone(44100, 0.25f));
        music.IgnoresOutput = true;
        music.Play();
        m_heard.Clear();
        RunFrames(1);
        // Exactly 0.25 from the first sample on means that the twelve paused tones add nothing and
        // that the music isn't held down with them.
        Assert.All(m_heard, s => Assert.Equal(0.25f, s, 3));
    }

    [Fact]
    public void A_night_in_which_the_machine_slept_is_not_mixed()
    {
        FrameLoop.RunFrame(TimeSpan.FromHours(10).TotalSeconds);
        // The frame claims ten hours, but only Time.MaxDelta seconds of sound may be mixed.
        Assert.Equal(Time.MaxDelta, (float)m_heard.Count / AudioMixer.Frequency, 3);
    }

    static AudioSource Source(AudioClip clip)
    {
        var source = new SceneObject(clip.Name).Add<AudioSource>();
        source.Clip = clip;
        return source;
    }

    static AudioClip Tone(int length, float strength)
    {
        var samples = new short[length];
        // Samples are 16 bits wide, so 0.5 becomes 16384. The strength must stay below 1, because
        // 32768 doesn't fit into a short.
        Array.Fill(samples, (short)(strength * 32768));
        return new AudioClip("tone", samples, 1, AudioMixer.Frequency);
    }
}
