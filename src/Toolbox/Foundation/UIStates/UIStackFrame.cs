namespace Foundation.UIStates;

/// <summary>An entry of the state stack.</summary>
public sealed class UIStackFrame
{
    internal UIStackFrame(UIState state, PushMode pushMode) => (State, PushMode) = (state, pushMode);

    public UIState State { get; }

    public PushMode PushMode { get; }

    /// <summary>For the debug panel.</summary>
    public int VisibilityCounter { get; } = 1;

    /// <summary>Completes when the state has left the stack and the screens have been updated.</summary>
    public Promise ExitPromise { get; } = Promise.Create();
}
