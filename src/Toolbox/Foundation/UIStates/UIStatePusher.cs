/*
 * Passes the authored state and mode on to the UIStateManager singleton when Push is called.
 */
namespace Foundation.UIStates;

/// <summary>For buttons that open something.</summary>
public sealed class UIStatePusher : Component
{
    [Authored] public UIState State { get; set; } = null!;

    [Authored] public PushMode Mode { get; set; } = PushMode.HideLast;

    [Callable]
    public void Push() => UIStateManager.Instance.PushState(State, Mode);
}
