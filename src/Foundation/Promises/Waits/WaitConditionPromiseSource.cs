using Foundation.PlayerLoopCustomization;

namespace Foundation.Promises;

/// <summary>
/// Waits that end when a condition holds; it is tested before the updates of each frame. The context travels with the
/// wait, so that the condition can be a static function and nothing is allocated.
/// </summary>
public sealed class WaitConditionPromiseSource<TContext> : WaitPromiseSource<WaitConditionPromiseSource<TContext>.State>
{
    public WaitConditionPromiseSource() => PumpAt(PlayerLoopInjectPoint.BeforeUpdate, CustomLoopPriority.Normal);

    public readonly record struct State(
        TContext Context, Func<TContext, bool> Condition, CancellationToken CancellationToken) : IWaitState;

    protected override bool IsOver(ref State state) => state.Condition(state.Context);
}
