using Foundation.PlayerLoopCustomization;

namespace Foundation.Promises;

/// <summary>As <see cref="WaitConditionPromiseSource{TContext}"/>, but tested after the late updates of each frame.</summary>
public sealed class WaitLateConditionPromiseSource<TContext> : WaitPromiseSource<WaitConditionPromiseSource<TContext>.State>
{
    public WaitLateConditionPromiseSource() => PumpAt(PlayerLoopInjectPoint.AfterLateUpdate, CustomLoopPriority.Low);

    protected override bool IsOver(ref WaitConditionPromiseSource<TContext>.State state) => state.Condition(state.Context);
}
