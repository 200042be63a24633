/*
 * Checks mixing ahead of the sound card, with queues in memory in the card's place. MixAhead fills
 * the queues, and Play then empties them as the card would, adding up what they hold. Tests
 * alternate the two: a stretch played without MixAhead stands for a program that is busy
 * elsewhere. The queues are shared between the mixer, which adds to them, and the test, which
 * takes from them.
 */
using Engine.Audio;
using Engine.Objects;

namespace Engine.Tests.Audio;

public sealed class MixingAheadTests : EngineTest
{
    /// <summary>More than a sound card asks for at a time, and than a blocking collection takes.</summary>
    const int Pause = AudioMixer.Frequency / 8;

    readonly List<Queue> m_queues = [.. Enumerable.Range(0, 14).Select(static _ => new Queue())];

    public MixingAheadTests()
    {
        AudioMixer.Connect(openDevice: false);
        AudioMixer.ChangeCard(new MixingAhead(m_queues, AudioMixer.Now));
    }

    [Fact]
    public void A_shot_begins_at_once_and_nothing_breaks_off_while_the_program_stands_still()
    {
        var music = Source(0.25f, 10 * Pause);
        music.IgnoresOutput = true;
        music.Play();
        AudioMixer.MixAhead();
        Play(Pause);
        // Music is already waiting in a queue at this point. The shot must sound on top of it from
        // the next sample, 0.25 + 0.5, and not after it.
        Source(0.5f, 3 * Pause).Play();
        AudioMixer.MixAhead();
        Assert.All(Play(Pause), static s => Assert.Equal(0.75f, s, 3));
        AudioMixer.MixAhead();
        Assert.All(Play(Pause), static s => Assert.Equal(0.75f, s, 3));
        AudioMixer.MixAhead();
        Assert.All(Play(Pause), static s => Assert.Equal(0.75f, s, 3));
        AudioMixer.MixAhead();
        Assert.All(Play(Pause), static s => Assert.Equal(0.25f, s, 3));
        // The clock stands where the card was at the last MixAhead, after four stretches; the
        // fifth, played since, is added here.
        Assert.Equal(5.0 * Pause / AudioMixer.Frequency, AudioMixer.Clock + (double)Pause / AudioMixer.Frequency, 6);
    }

    [Fact]
    public void A_sound_that_is_begun_anew_is_heard_at_once_and_the_old_one_ends_softly()
    {
        var source = Source(0.5f, 100 * Pause);
        source.Play();
        AudioMixer.MixAhead();
        Play(100);
        source.Clip = Tone(0.25f, 2 * Pause);
        source.Play();
        AudioMixer.MixAhead();
        // The first sample holds the new tone at 0.25 and the old one still at 0.5, which fades
        // instead of stopping.
        Assert.Equal(0.75f, Play(1)[0], 3);
        for (int i = 0; i < 3; i++)
        {
            Play(Pause);
            AudioMixer.MixAhead();
        }

        Assert.Equal(0, Play(1)[0]);
        // Twenty restarts are more than the fourteen queues, so queues that have run empty must be
        // used again. The new tone alone gives 0.25, the lower bound.
        for (int i = 0; i < 20; i++)
        {
            source.Play();
            AudioMixer.MixAhead();
            Assert.InRange(Play(MixingAhead.Lead + 1000)[0], 0.249f, 0.751f);
        }
    }

    [Fact]
    public void Many_loud_sounds_in_many_queues_never_clip()
    {
        for (int i = 0; i < 12; i++)
        {
            Source(0.9f, 10 * Pause).Play();
            AudioMixer.MixAhead();
            // Each tone starts after the earlier ones were mixed, and the queues are added up only
            // in Play, so the limit has to hold for their sum.
            Assert.InRange(Play(100).Max(), 0.8f, 0.944f);
        }
    }

    /// <summary>What the card plays of one channel.</summary>
    float[] Play(int count)
    {
        float[] sum = new float[count];
        foreach (var queue in m_queues)
        {
            // A queue that runs empty adds silence for the rest of the stretch. Each step takes
            // two values, one per channel, and keeps the first.
            for (int i = 0; i < count && queue.Samples.Count > 0; i++)
            {
                sum[i] += queue.Samples.Dequeue();
                queue.Samples.Dequeue();
            }
        }

        return sum;
    }

    static AudioSource Source(float strength, int length)
    {
        var source = new SceneObject("source").Add<AudioSource>();
        source.Clip = Tone(strength, length);
        return source;
    }

    static AudioClip Tone(float strength, int length)
    {
        var samples = new short[length];
        Array.Fill(samples, (short)(strength * 32768));
        return new AudioClip("tone", samples, 1, AudioMixer.Frequency);
    }

    sealed class Queue : ISoundQueue
    {
        public Queue<float> Samples { get; } = [];

        /// <summary>
        /// Counts pairs of values, since both channels lie in the same queue.
        /// </summary>
        public int Waiting => Samples.Count / 2;

        public void Add(ReadOnlySpan<float> block)
        {
            // A span can't be kept after the call, so its values are copied.
            foreach (float sample in block) Samples.Enqueue(sample);
        }

        public void End() { }
    }
}
