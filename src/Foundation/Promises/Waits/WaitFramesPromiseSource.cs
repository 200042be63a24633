using Foundation.PlayerLoopCustomization;

namespace Foundation.Promises;

/// <summary>Waits that end before the updates of a later frame.</summary>
public sealed class WaitFramesPromiseSource : WaitPromiseSource<FrameCount>
{
    public WaitFramesPromiseSource() => PumpAt(PlayerLoopInjectPoint.BeforeUpdate, CustomLoopPriority.Normal);

    protected override bool IsOver(ref FrameCount state) => state.HasPassed();
}
