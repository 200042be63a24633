using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>Counts frames, not counting the one in which it was created.</summary>
public record struct FrameCount(int Frames, CancellationToken CancellationToken) : IWaitState
{
    readonly int m_allocationFrame = TimeUtility.FrameCount;

    public bool HasPassed() => m_allocationFrame != TimeUtility.FrameCount && --Frames <= 0;
}
