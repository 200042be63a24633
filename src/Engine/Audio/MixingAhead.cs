namespace Engine.Audio;

/// <summary>
/// Mixes for a sound card, a fifth of a second ahead. Music shares one queue, in which a piece can follow another to the sample. Any
/// other sound has a queue of its own, and so begins at once, whatever is waiting in the others.
/// </summary>
/// <param name="queues">All there will be: to ask for another can take long while the system's sound hangs.</param>
/// <param name="start">The time of the mixer's clock.</param>
sealed class MixingAhead(IEnumerable<ISoundQueue> queues, long start)
{
    /// <summary>Queues for all sounds that the game plays at once, and for the ends of as many others.</summary>
    public const int QueueCount = 64;

    /// <summary>In samples. Blocking collections take half as long.</summary>
    public const int Lead = AudioMixer.Frequency / 5;

    /// <summary>In samples. Volumes glide within a block.</summary>
    const int BlockLength = 512;

    readonly ISoundQueue m_music = queues.First();
    readonly List<ISoundQueue> m_unused = [.. queues.Skip(1)];
    readonly float[] m_block = new float[2 * BlockLength];

    /// <summary>All queues together, for each sample that waits, before it is softened.</summary>
    readonly float[] m_sums = new float[4 * Lead];

    /// <summary>The time of the mixer's clock that is played next.</summary>
    public long Played { get; private set; } = start;

    /// <summary>Fills up all queues. Called under the mixer's lock.</summary>
    /// <param name="time">The end of the music's queue on the mixer's clock.</param>
    /// <param name="volume">Of everything but music, which is paused without one.</param>
    /// <returns>The new end.</returns>
    public long Fill(List<Voice> voices, long time, float? volume)
    {
        for (long played = time - m_music.Waiting; Played < played; Played++) m_sums.AsSpan(PlaceOf(Played), 2).Clear();
        long end = Played + Lead;
        for (Span<float> block; time < end; time += block.Length / 2)
        {
            block = EmptyBlock(end - time);
            foreach (var voice in voices)
            {
                if (voice.IgnoresOutput) voice.Mix(block, time, 1);
            }

            Add(m_music, block, time);
        }

        if (volume == null) return time;
        foreach (var voice in voices)
        {
            if (!voice.IgnoresOutput) Fill(voice, end, volume.Value);
        }

        return time;
    }

    /// <summary>Lets what waits there be played, with a soft end if it was interrupted, and keeps the queue for others.</summary>
    public void GiveBackQueue(Voice voice)
    {
        if (voice.Queue == null) return;
        var block = EmptyBlock(BlockLength);
        voice.FadeOut(block);
        Add(voice.Queue, block, Played + voice.Queue.Waiting);
        voice.Queue.End();
        m_unused.Add(voice.Queue);
        voice.Queue = null;
    }

    void Fill(Voice voice, long end, float volume)
    {
        // A new sound doesn't wait for the end of the one before.
        if (voice.TakeBeginning() || !voice.IsAudible) GiveBackQueue(voice);
        if (!voice.IsAudible) return;
        voice.Queue ??= TakeEmptyQueue();
        if (voice.Queue == null) return;
        for (long time = Played + voice.Queue.Waiting; time < end && voice.IsAudible;)
        {
            var block = EmptyBlock(end - time);
            voice.Mix(block, time, volume);
            Add(voice.Queue, block, time);
            time += block.Length / 2;
        }
    }

    ISoundQueue? TakeEmptyQueue()
    {
        int index = m_unused.FindIndex(static queue => queue.Waiting == 0);
        if (index < 0) return null;
        var queue = m_unused[index];
        m_unused.RemoveAt(index);
        return queue;
    }

    Span<float> EmptyBlock(long length)
    {
        var block = m_block.AsSpan(0, 2 * (int)Math.Min(length, BlockLength));
        block.Clear();
        return block;
    }

    /// <summary>
    /// A queue gets the difference that its sound makes to the softened sum, so that all queues together are as soft as one.
    /// </summary>
    void Add(ISoundQueue queue, Span<float> block, long time)
    {
        int place = PlaceOf(time);
        foreach (ref float sample in block)
        {
            float others = m_sums[place];
            m_sums[place] = others + sample;
            sample = AudioMixer.Soften(others + sample) - AudioMixer.Soften(others);
            if (++place == m_sums.Length) place = 0;
        }

        queue.Add(block);
    }

    int PlaceOf(long time) => 2 * (int)(time % (m_sums.Length / 2));
}
