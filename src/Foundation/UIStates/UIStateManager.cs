using Engine.Device;
using Engine.Logging;
using Engine.Objects;

namespace Foundation.UIStates;

/// <summary>
/// Decides which screens are shown: those of the states on its stack, less what states further up hide. Screens are made when
/// they are first needed.
/// </summary>
public sealed partial class UIStateManager : Service<UIStateManager>
{
    readonly ILogger m_logger = Log.GetLogger<UIStateManager>(null);
    readonly List<UIStackFrame> m_stack = [];

    public event Action<UIState>? StateAdded;

    public event Action<UIState>? StateRemoved;

    [Authored] public UIStates? States { get; set; }

    /// <summary>From the lowest to the topmost.</summary>
    public IReadOnlyList<UIStackFrame> Stack => m_stack;

    public void PushState(UIState state, PushMode pushMode)
    {
        if (state == null)
        {
            Refuse("Cannot push null state");
            return;
        }

        Platform.ErrorReporter.AddBreadcrumb($"UI - Push {state.Name}", LogType.Log);
        if (state.Identities.Exists(static identity => identity == null))
        {
            Refuse($"State {state.Name} has null or invalid identities");
            return;
        }

        Change(() =>
        {
            int index = IndexOf(state);
            if (index >= 0) Refuse($"Cannot push state {state.Name} to stack, already {(index == m_stack.Count - 1 ? "on top" : "in stack")}");
            else m_stack.Add(new UIStackFrame(state, pushMode));
        });
        Tell(StateAdded, state, nameof(StateAdded));
    }

    /// <summary>Takes the topmost state away.</summary>
    public void PopState() => Change(() =>
    {
        if (m_stack.Count > 0) m_stack.RemoveAt(m_stack.Count - 1);
        else m_logger.LogError("Stack is empty");
    });

    public void RemoveState(UIState state)
    {
        if (state == null)
        {
            Refuse("Cannot remove null state");
            return;
        }

        Platform.ErrorReporter.AddBreadcrumb($"UI - Pop {state.Name}", LogType.Log);
        Tell(StateRemoved, state, nameof(StateRemoved));
        Change(() =>
        {
            if (IndexOf(state) is var index and >= 0) m_stack.RemoveAt(index);
            else m_logger.LogError($"State {state.Name} is not on the stack");
        });
    }

    public void RemoveAllStates()
    {
        for (int i = m_stack.Count - 1; i >= 0; i--) Tell(StateRemoved, m_stack[i].State, nameof(StateRemoved));
        Change(m_stack.Clear);
    }

    /// <summary>Takes away what lies below a state.</summary>
    public void RemoveAllStateBefore(UIState state) => Change(() =>
    {
        int index = IndexOf(state);
        if (index < 0) m_logger.LogError($"State {state.Name} is not on the stack");
        while (--index >= 0)
        {
            Tell(StateRemoved, m_stack[index].State, nameof(StateRemoved));
            m_stack.RemoveAt(index);
        }
    });

    public bool IsStateInStack(UIState state) => IndexOf(state) >= 0;

    public bool IsIdentityOpen(UIIdentity identity) => m_shown.GetValueOrDefault(identity);

    /// <summary>Ends in the frame after the state has left the stack.</summary>
    public async Promise WaitForExitAsync(UIState state)
    {
        var frame = FrameOf(state);
        while (m_stack.Contains(frame)) await Promise.Yield();
    }

    /// <summary>Calls a method by name on all that the state's screens consist of.</summary>
    public void BroadcastMessage(UIState state, string messageName, object? arg = null)
    {
        foreach (var identity in FrameOf(state).State.Identities)
        {
            if (identity.Owner != null) identity.Owner.Owner.SendBelow(messageName, arg);
        }
    }

    int IndexOf(UIState state) => m_stack.FindIndex(frame => frame.State == state);

    UIStackFrame FrameOf(UIState state) =>
        m_stack.Find(frame => frame.State == state) ?? throw new InvalidOperationException($"State {state.Name} is not on the stack");

    void Refuse(string message) => m_logger.LogException(new InvalidOperationException(message));

    void Tell(Action<UIState>? listeners, UIState state, string what)
    {
        try { listeners?.Invoke(state); }
        catch (Exception exception)
        {
            m_logger.LogException(new InvalidOperationException($"Error invoking On{what} for state {state.Name}", exception));
        }
    }
}
