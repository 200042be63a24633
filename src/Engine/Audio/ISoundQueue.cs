namespace Engine.Audio;

/// <summary>
/// Stereo samples waiting to be played. The system plays all queues at once and adds them up without any code of this program, which
/// a collection or busy cores would hold up.
/// </summary>
interface ISoundQueue
{
    /// <summary>Samples of one channel that are still to be played.</summary>
    int Waiting { get; }

    void Add(ReadOnlySpan<float> block);

    /// <summary>Nothing follows that continues what has been added.</summary>
    void End();
}
