/*
 * Holds the stack of states and offers the methods that change and query it. A changing method
 * checks its argument, then hands an edit of m_stack to Change, which commits it to the screens or
 * queues it if a commit is under way. The stack holds the Original of each state, and lookups
 * convert their argument likewise. Bad requests are mostly logged through Refuse rather than
 * thrown, but waiting for or broadcasting to a state that is not on the stack throws.
 */
using Engine.Content;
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
    /// <summary>
    /// The last frame is the topmost. PushStateInternal keeps a state from being on it twice.
    /// </summary>
    readonly List<UIStackFrame> m_stack = [];

    [Authored] UIStates? m_uiStatesDb;

    /// <summary>A state was pushed, even if it was on the stack already.</summary>
    public event Action<UIState>? StateAdded;

    /// <summary>
    /// Raised before the frame is taken away, so listeners can still find the state on the stack.
    /// The PopState without an argument doesn't raise it.
    /// </summary>
    public event Action<UIState>? StateRemoved;

    /// <summary>From the lowest to the topmost.</summary>
    public IReadOnlyList<UIStackFrame> Stack => m_stack;

    public List<string> DebugStack =>
        m_stack.ConvertAll(static frame => $"{frame.State.Name}, {frame.VisibilityCounter}, {frame.PushMode}");

    public List<IdentityState> DebugIdentities => [.. m_identityStates.Values];

    public override void OnCreate()
    {
        base.OnCreate();
        if (m_uiStatesDb != null) UIStates.Instance = m_uiStatesDb;
    }

    /// <summary>
    /// A push refused here changes nothing and raises no event. During a commit, StateAdded is
    /// raised while the push itself is still queued.
    /// </summary>
    public void PushState(UIState state, PushMode pushMode)
    {
        // Left before the checks, so the error report shows refused pushes as well.
        LeaveBreadcrumb("Push", state);
        // The order of checks matters: each relies on the one before, as CheckDependenciesReady
        // reads every identity without a null test.
        if (state == null) Refuse("Cannot push null state");
        else if (state.Identities.Exists(static identity => identity == null))
            Refuse($"State {state.Name} has null or invalid identities");
        else if (!CheckDependenciesReady(state))
            Refuse($"State {state.Name} has remote dependencies that are not instantly available.");
        else
        {
            state = state.Original;
            Change(() => PushStateInternal(state, pushMode));
            Notify(StateAdded, nameof(StateAdded), state);
        }
    }

    /// <summary>Removes the topmost state without notifying listeners.</summary>
    public void PopState() => Change(() =>
    {
        Log.Message("[UIStateManager] Popping state");
        // The topmost state is looked up when the action runs, so a queued pop takes whatever is
        // on top by then.
        if (m_stack.Count == 0) Log.Error("[UIStateManager] Stack is empty");
        else RemoveStateInternal(m_stack[^1].State);
    });

    public void PopState(UIState state) => RemoveState(state);

    public void RemoveState(UIState state)
    {
        if (state == null)
        {
            Refuse("Cannot remove null state");
            return;
        }

        LeaveBreadcrumb("Pop", state);
        // Listeners hear of the removal before TryFind checks whether the state is on the stack.
        Notify(StateRemoved, nameof(StateRemoved), state);
        Change(() => RemoveStateInternal(state.Original));
    }

    public void RemoveAllStates()
    {
        // All listeners are told first, from the top down; the frames then go in a single change,
        // so the screens are updated once and not state by state.
        for (int i = m_stack.Count - 1; i >= 0; i--)
            Notify(StateRemoved, nameof(StateRemoved), m_stack[i].State, " within RemoveAllStates.");
        Change(() =>
        {
            Log.Message("[UIStateManager] Removing all states");
            // Runs backwards because RemoveAt shifts later frames down, which would make a forward
            // loop skip some.
            for (int i = m_stack.Count - 1; i >= 0; i--) RemoveFrameAt(i);
        });
    }

    /// <summary>Takes away what lies below a state.</summary>
    public void RemoveAllStateBefore(UIState state)
    {
        if (state == null) Refuse("Cannot remove null state");
        else Change(() => RemoveAllStatesBeforeInternal(state.Original));
    }

    public bool IsStateInStack(UIState state) => IndexOf(state.Original) >= 0;

    /// <summary>
    /// Tells what the latest callbacks announced. A screen hidden by a higher state is not open,
    /// though its own state is still on the stack.
    /// </summary>
    public bool IsIdentityOpen(UIIdentity identity) =>
        m_identityStates.TryGetValue(identity.Original, out var found) && found.IsVisible;

    /// <summary>Completes when the state has left the stack and the screens have been updated.</summary>
    public Promise WaitForExitAsync(UIState state) =>
        state != null
            ? GetStateFrame(state).ExitPromise
            : throw new InvalidOperationException("Cannot wait for exit of null state");

    /// <summary>Calls a method by name on all that the state's screens consist of.</summary>
    public void BroadcastMessage(UIState state, string messageName, object? arg = null)
    {
        if (state == null)
        {
            Refuse("Cannot broadcast message to null state");
            return;
        }

        foreach (var identity in GetStateFrame(state).State.Identities)
        {
            // Screens without an owner are passed over; those that are hidden but still have one
            // get the message too.
            if (identity.Owner != null) identity.Owner.Owner.SendBelow(messageName, arg);
        }
    }

    /// <summary>Begins to fetch whatever a screen lacks, so that a later push succeeds.</summary>
    static bool CheckDependenciesReady(UIState state)
    {
        // Doesn't stop at the first lack: if two of three templates aren't cached, both downloads
        // begin and the result is false. An invalid reference counts as ready here, since a screen
        // that already has an owner needs no template.
        bool isReady = true;
        foreach (var identity in state.Identities)
        {
            if (identity.PrefabReference is not { IsValid: true } template || AddressableUtility.AnyVersionCached(template))
                continue;
            Catalogue.Download(template.Key);
            isReady = false;
        }

        return isReady;
    }

    void PushStateInternal(UIState state, PushMode pushMode)
    {
        int index = IndexOf(state);
        if (index >= 0)
        {
            // In a stack of three, index 2 is reported as on top, 0 and 1 as in stack. The
            // existing frame keeps its place and its push mode.
            Refuse($"Cannot push state {state.Name} to stack, already {(index == m_stack.Count - 1 ? "on top" : "in stack")}");
            return;
        }

        Log.Message($"[UIStateManager] Pushing state {state.Name} with mode {pushMode}");
        m_stack.Add(new UIStackFrame(state, pushMode));
    }

    void RemoveStateInternal(UIState state)
    {
        // An empty stack is passed over in silence; a state missing from a filled one is logged by
        // TryFind.
        if (m_stack.Count == 0 || !TryFind(state, out int index)) return;
        Log.Message($"[UIStateManager] Removing state {state.Name}");
        RemoveFrameAt(index);
    }

    void RemoveAllStatesBeforeInternal(UIState state)
    {
        if (m_stack.Count == 0)
        {
            Log.Error("[UIStateManager] Stack is empty");
            return;
        }

        Log.Message($"[UIStateManager] Removing all states before {state.Name}");
        if (!TryFind(state, out int index)) return;
        // For a state at index 3 this removes 2, 1 and 0, after which the state is the lowest.
        // Going down keeps the remaining indices valid.
        while (--index >= 0)
        {
            Notify(StateRemoved, nameof(StateRemoved), m_stack[index].State, " within RemoveAllStatesBefore.");
            RemoveFrameAt(index);
        }
    }

    void RemoveFrameAt(int index)
    {
        // The promise is kept because the frame is about to go; ResolveExitPromises completes it
        // after the commit, when the screens are up to date.
        m_exitPromises.Add(m_stack[index].ExitPromise);
        m_stack.RemoveAt(index);
    }

    bool TryFind(UIState state, out int index)
    {
        index = IndexOf(state);
        if (index < 0) Log.Error($"[UIStateManager] State {state.Name} is not on the stack");
        return index >= 0;
    }

    /// <summary>
    /// Gives -1 if the state is not on the stack. Expects an Original, since that is what the
    /// frames hold.
    /// </summary>
    int IndexOf(UIState original) => m_stack.FindIndex(frame => frame.State == original);

    UIStackFrame GetStateFrame(UIState state) => IndexOf(state.Original) is var index and >= 0
        ? m_stack[index]
        : throw new InvalidOperationException($"State {state.Name} is not on the stack");

    static void LeaveBreadcrumb(string operation, UIState state) =>
        Platform.ErrorReporter.AddBreadcrumb($"UI - {operation} {(state != null ? state.Name : "unknown")}", LogType.Log);

    /// <summary>
    /// Logs without throwing, so the caller must itself skip or leave what it can't do.
    /// </summary>
    void Refuse(string message) => Log.Exception(new InvalidOperationException($"[UIStateManager] {message}"));

    /// <summary>
    /// An exception from a listener is logged, and the change of the stack goes on. It does keep
    /// the listeners after it from being called.
    /// </summary>
    void Notify(Action<UIState>? listeners, string what, UIState state, string where = "") =>
        Guard(() => listeners?.Invoke(state), $"Error invoking On{what} for state {state.Name}{where}");
}
