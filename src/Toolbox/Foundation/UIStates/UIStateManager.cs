using Engine.Content;
using Engine.Device;
using Engine.Logging;

namespace Foundation.UIStates;

/// <summary>
/// Decides which screens are shown: those of the states on its stack, less what states further up hide. Screens are made when
/// they are first needed.
/// </summary>
public sealed class UIStateManager : Service<UIStateManager>
{
    const int MaxCommitIterations = 4;

    [Authored] UIStates? m_uiStatesDb;

    readonly List<UIStackFrame> m_stack = [];
    readonly Dictionary<UIIdentity, IdentityState> m_identityStates = [];

    /// <summary>For each screen that a state on the stack lists, whether it is to be seen.</summary>
    readonly Dictionary<UIIdentity, bool> m_visibilities = [];

    /// <summary>Asked for by listeners while the stack was being committed.</summary>
    readonly List<Action> m_postCommitActions = [];

    /// <summary>The exit promises of states that have left the stack.</summary>
    readonly List<Promise> m_exitPromises = [];

    bool m_committingChanges;
    readonly Dictionary<string, object> m_parameters = [];

    /// <summary>A state was pushed, even if it was on the stack already.</summary>
    public event Action<UIState>? StateAdded;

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

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        StateAdded += static state =>
        {
            if (state.SendAnalytics) UIAnalyticsService.Instance.ReportShown(state.AnalyticsName);
        };
        StateRemoved += static state =>
        {
            if (state.SendAnalytics) UIAnalyticsService.Instance.ReportHidden(state.AnalyticsName);
        };
    }

    public void PushState(UIState state, PushMode pushMode)
    {
        LeaveBreadcrumb("Push", state);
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
        Notify(StateRemoved, nameof(StateRemoved), state);
        Change(() => RemoveStateInternal(state.Original));
    }

    public void RemoveAllStates()
    {
        for (int i = m_stack.Count - 1; i >= 0; i--)
            Notify(StateRemoved, nameof(StateRemoved), m_stack[i].State, " within RemoveAllStates.");
        Change(() =>
        {
            Log.Message("[UIStateManager] Removing all states");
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
            if (identity.Owner != null) identity.Owner.Owner.SendBelow(messageName, arg);
        }
    }

    /// <summary>For the screens of the state that is pushed next; gone once they have been shown.</summary>
    public static void SetParameter(string key, object value) => Instance.m_parameters[key] = value;

    public static T GetParameter<T>(string key) =>
        TryGetParameter(key, out T? value) ? value! : throw new KeyNotFoundException($"Parameter {key} does not exist");

    public static bool TryGetParameter<T>(string key, out T? value)
    {
        value = default;
        if (!Instance.m_parameters.TryGetValue(key, out object? stored)) return false;
        value = stored is T typed
            ? typed
            : throw new InvalidCastException(
                $"Parameter {key} is not of type {typeof(T).Name}. Value is {stored.GetType().Name}");
        return true;
    }

    public void ClearParameters() => m_parameters.Clear();

    /// <summary>Begins to fetch whatever a screen lacks, so that a later push succeeds.</summary>
    static bool CheckDependenciesReady(UIState state)
    {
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
            Refuse($"Cannot push state {state.Name} to stack, already {(index == m_stack.Count - 1 ? "on top" : "in stack")}");
            return;
        }

        Log.Message($"[UIStateManager] Pushing state {state.Name} with mode {pushMode}");
        m_stack.Add(new UIStackFrame(state, pushMode));
    }

    void RemoveStateInternal(UIState state)
    {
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
        while (--index >= 0)
        {
            Notify(StateRemoved, nameof(StateRemoved), m_stack[index].State, " within RemoveAllStatesBefore.");
            RemoveFrameAt(index);
        }
    }

    void RemoveFrameAt(int index)
    {
        m_exitPromises.Add(m_stack[index].ExitPromise);
        m_stack.RemoveAt(index);
    }

    bool TryFind(UIState state, out int index)
    {
        index = IndexOf(state);
        if (index < 0) Log.Error($"[UIStateManager] State {state.Name} is not on the stack");
        return index >= 0;
    }

    int IndexOf(UIState original) => m_stack.FindIndex(frame => frame.State == original);

    UIStackFrame GetStateFrame(UIState state) => IndexOf(state.Original) is var index and >= 0
        ? m_stack[index]
        : throw new InvalidOperationException($"State {state.Name} is not on the stack");

    static void LeaveBreadcrumb(string operation, UIState state) =>
        Platform.ErrorReporter.AddBreadcrumb($"UI - {operation} {(state != null ? state.Name : "unknown")}", LogType.Log);

    void Refuse(string message) => Log.Exception(new InvalidOperationException($"[UIStateManager] {message}"));

    void Notify(Action<UIState>? listeners, string what, UIState state, string where = "") =>
        Guard(() => listeners?.Invoke(state), $"Error invoking On{what} for state {state.Name}{where}");

    /// <summary>
    /// Changes the stack and commits it: listeners are called first, then screens are shown and hidden. What listeners change
    /// meanwhile joins the same commit.
    /// </summary>
    void Change(Action action)
    {
        if (m_committingChanges)
        {
            m_postCommitActions.Add(action);
            return;
        }

        action();
        CommitChanges();
        ResolveExitPromises();
    }

    void CommitChanges()
    {
        m_committingChanges = true;
        try
        {
            int iterations = 0;
            do
            {
                if (++iterations > MaxCommitIterations)
                    throw new InvalidOperationException(
                        $"Max commit iterations reached ({MaxCommitIterations}), possible infinite loop");
                ConstructVisibilities();
                CreateMissingScreens();
                InvokeCallbacks();
            }
            while (RunPostCommitActions());
        }
        finally
        {
            m_committingChanges = false;
        }

        ApplyVisibilities();
        ClearParameters();
    }

    /// <summary>Goes from the lowest state up; the last one that names a screen decides.</summary>
    void ConstructVisibilities()
    {
        m_visibilities.Clear();
        for (int i = 0; i < m_stack.Count; i++)
        {
            int firstHidden = m_stack[i].PushMode switch
            {
                PushMode.HideAll => 0,
                PushMode.HideLast => Math.Max(i - 1, 0),
                _ => i,
            };
            for (int below = firstHidden; below < i; below++) SetVisibilities(m_stack[below].State, false);
            SetVisibilities(m_stack[i].State, true);
        }
    }

    void SetVisibilities(UIState state, bool isVisible)
    {
        for (int i = 0; i < state.Identities.Count; i++)
        {
            if (state.Identities[i] != null) m_visibilities[state.Identities[i].Original] = isVisible;
            else if (isVisible) Refuse($"Identity at index {i} in state {state.Name} is null");
        }
    }

    void CreateMissingScreens()
    {
        foreach (var identity in m_visibilities.Keys)
        {
            if (m_identityStates.ContainsKey(identity)) continue;
            try
            {
                if (identity.Owner == null) CreateOwner(identity);
                m_identityStates.Add(identity, new IdentityState(identity));
            }
            catch (Exception exception)
            {
                Log.Exception(exception);
            }
        }
    }

    void CreateOwner(UIIdentity identity)
    {
        if (identity.PrefabReference is not { IsValid: true } reference)
            throw new InvalidOperationException(
                $"The template reference of identity {identity.Name} is invalid and it has no owner");
        Log.Message($"[UIStateManager] Instantiating identity {identity.Name}");
        var load = reference.Load();
        var template = load.WaitForResult();
        if (template == null)
            throw new InvalidOperationException($"The instance of identity {identity.Name} is null or invalid", load.Error);
        var screen = template.Clone();
        screen.SetActive(true);
        var owner = screen.Get<UIIdentityOwner>();
        if (owner != null)
        {
            identity.LoadHandle = load;
            owner.UpdateOwner();
            return;
        }

        screen.Destroy();
        load.Release();
        throw new InvalidOperationException(
            $"The template of identity {identity.Name} has no {nameof(UIIdentityOwner)} component");
    }

    void InvokeCallbacks()
    {
        foreach (var state in m_identityStates.Values.ToArray())
        {
            bool isVisible = m_visibilities.GetValueOrDefault(state.Identity);
            if (state.IsVisible == isVisible) continue;
            if (state.Identity.Owner == null)
            {
                Refuse($"Identity {state.Identity.Name} has no owner");
                continue;
            }

            state.IsVisible = isVisible;
            state.Identity.Owner.InvokeCallbacks(isVisible);
        }
    }

    /// <summary>False if no action was queued.</summary>
    bool RunPostCommitActions()
    {
        if (m_postCommitActions.Count == 0) return false;
        Log.Message($"[UIStateManager] Executing {m_postCommitActions.Count} post commit actions");
        Action[] actions = [.. m_postCommitActions];
        m_postCommitActions.Clear();
        foreach (var action in actions) Guard(action, "Error executing post commit action");
        return true;
    }

    void ApplyVisibilities()
    {
        foreach (var identity in m_identityStates.Keys.ToArray())
        {
            // A screen that wakes up may change the stack, too, and has then done the rest.
            if (m_visibilities.ContainsKey(identity) || !m_identityStates.Remove(identity)) continue;
            bool wantsMemory = identity.ReleaseOnHide == ReleaseMode.ReleaseOnHideWithForcedUnload;
            if (identity.Owner != null) identity.Owner.SetVisibility(identity, visible: false, release: true).Forget();
            else Refuse($"Identity {identity.Name} has no owner, cannot hide");
            if (wantsMemory) GCUtility.RequestUnloadUnusedAssets();
        }

        foreach (var identity in m_identityStates.Keys.ToArray())
        {
            if (!m_visibilities.TryGetValue(identity, out bool isVisible)) continue;
            if (identity.Owner != null) identity.Owner.SetVisibility(identity, isVisible, release: false).Forget();
            else Refuse($"Identity {identity.Name} has no owner, cannot set visibility");
        }
    }

    void ResolveExitPromises()
    {
        Promise[] promises = [.. m_exitPromises];
        m_exitPromises.Clear();
        foreach (var promise in promises) Guard(() => promise.Resolve(), "Error resolving exit promise");
    }

    static void Guard(Action action, string message) => Log.Guard($"[UIStateManager] {message}", action);
}

/// <summary>A screen that some state on the stack lists.</summary>
public sealed class IdentityState
{
    internal IdentityState(UIIdentity identity) => Identity = identity;

    public UIIdentity Identity { get; }

    /// <summary>The visibility that its listeners were last notified of.</summary>
    public bool IsVisible { get; internal set; }
}
