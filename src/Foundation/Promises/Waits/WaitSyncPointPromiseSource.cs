using Foundation.PlayerLoopCustomization;

namespace Foundation.Promises;

/// <summary>Waits that end at the start or at the end of a frame, whichever comes first.</summary>
public sealed class WaitSyncPointPromiseSource : WaitPromiseSource<WaitSyncPointPromiseSource.State>
{
    public WaitSyncPointPromiseSource()
    {
        PumpAt(PlayerLoopInjectPoint.BeforeUpdate, CustomLoopPriority.Critical);
        PumpAt(PlayerLoopInjectPoint.AfterLateUpdate, CustomLoopPriority.VeryLow);
    }

    public readonly record struct State(CancellationToken CancellationToken) : IWaitState;

    protected override bool IsOver(ref State state) => true;
}
