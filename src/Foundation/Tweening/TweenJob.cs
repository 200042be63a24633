/*
 * Schedule stores the frame's input in fields that Run then reads, advancing its range of the
 * caller's array in place.
 */
namespace Foundation.Tweening;

/// <summary>Advances all running tweens by one frame.</summary>
sealed class TweenJob() : ParallelLoop(batchSize: 512)
{
    NativeTweenData[] m_tweens = [];
    float[][] m_eases = [];
    float m_seconds;

    public void Schedule(NativeTweenData[] tweens, int count, float seconds)
    {
        // A run still in progress reads these fields, so it must end before they are replaced.
        Complete();
        (m_tweens, m_eases, m_seconds) = (tweens, JTNativeEaseFunctions.Tables, seconds);
        Schedule(count);
    }

    protected override void Run(Range items)
    {
        foreach (ref var tween in m_tweens.AsSpan(items)) tween.Advance(m_seconds, m_eases);
    }
}
