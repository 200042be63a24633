using Engine.Loop;
using Foundation.PlayerLoopCustomization;

namespace Foundation.Promises;

/// <summary>Waits that end directly before the next late updates, in the same frame if those are still to come.</summary>
public sealed class WaitBeforeLateUpdateFramesPromiseSource : WaitPromiseSource<WaitBeforeLateUpdateFramesPromiseSource.State>
{
    public WaitBeforeLateUpdateFramesPromiseSource() =>
        PlayerLoopUtility.AddCustomLoopSystemRelative(FrameLoop.LateUpdates, injectBefore: true, Pump, GetType());

    public readonly record struct State(CancellationToken CancellationToken) : IWaitState;

    /// <summary>
    /// Every wait that was pending when the pump began is over; waits that resumed methods start are checked next time.
    /// </summary>
    protected override bool IsOver(ref State state) => true;
}
