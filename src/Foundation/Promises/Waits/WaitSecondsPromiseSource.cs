using Foundation.PlayerLoopCustomization;
using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>Waits that end when some seconds of play have passed, counted from the next frame.</summary>
public sealed class WaitSecondsPromiseSource : WaitPromiseSource<WaitSecondsPromiseSource.State>
{
    public WaitSecondsPromiseSource() => PumpAt(PlayerLoopInjectPoint.BeforeUpdate, CustomLoopPriority.Normal);

    public record struct State(float Seconds, CancellationToken CancellationToken) : IWaitState
    {
        public int AllocationFrame { get; } = TimeUtility.FrameCount;
    }

    protected override bool IsOver(ref State state) =>
        state.AllocationFrame != TimeUtility.FrameCount && (state.Seconds -= TimeUtility.ClampedDeltaTime) <= 0;
}
