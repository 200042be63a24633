using Foundation.PlayerLoopCustomization;

namespace Foundation.Promises;

/// <summary>Waits that end after the late updates of a later frame.</summary>
public sealed class WaitLateFramesPromiseSource : WaitPromiseSource<FrameCount>
{
    public WaitLateFramesPromiseSource() => PumpAt(PlayerLoopInjectPoint.AfterLateUpdate, CustomLoopPriority.Low);

    protected override bool IsOver(ref FrameCount state) => state.HasPassed();
}
