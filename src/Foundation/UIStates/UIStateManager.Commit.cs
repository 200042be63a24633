/*
 * Turns the contents of the stack into shown, hidden and released screens. Change is the way in:
 * it runs an edit of the stack, has CommitChanges settle the result, then resolves the exit
 * promises of removed states. A commit works out m_visibilities afresh, creates screens that are
 * lacking and calls their callbacks, and repeats this while callbacks queue further edits. Only
 * then does ApplyVisibilities show, hide or release the screens. The flag m_committingChanges
 * decides whether an edit runs at once or is queued.
 */
namespace Foundation.UIStates;

/// <summary>
/// Commits a changed stack: listeners are called first, then screens are shown and hidden. What listeners change meanwhile joins
/// the same commit.
/// </summary>
public sealed partial class UIStateManager
{
    const int MaxCommitIterations = 4;

    /// <summary>
    /// A screen has an entry from its creation until ApplyVisibilities finds that no state on the
    /// stack lists it. A screen that is merely hidden keeps its entry.
    /// </summary>
    readonly Dictionary<UIIdentity, IdentityState> m_identityStates = [];

    /// <summary>For each screen that a state on the stack lists, whether it is to be seen.</summary>
    readonly Dictionary<UIIdentity, bool> m_visibilities = [];

    /// <summary>Asked for by listeners while the stack was being committed.</summary>
    readonly List<Action> m_postCommitActions = [];

    /// <summary>The exit promises of states that have left the stack.</summary>
    readonly List<Promise> m_exitPromises = [];

    /// <summary>
    /// True while visibilities are worked out and callbacks run, but false again by the time
    /// ApplyVisibilities runs.
    /// </summary>
    bool m_committingChanges;

    /// <summary>
    /// During a commit the action is only queued, so the caller gets control back before the stack
    /// has changed.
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

    /// <summary>
    /// The first pass counts as one, so callbacks may cause three further passes; a fifth pass
    /// throws before any screen is shown or hidden.
    /// </summary>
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
                // The order matters: screens are created from the keys of m_visibilities, and
                // callbacks go only to screens that have an entry by then.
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

        // With the flag down, a change made by a screen that wakes up runs as a complete nested
        // commit instead of waiting in a queue that nobody empties.
        ApplyVisibilities();
        // Cleared last, so that callbacks can still read what the opener has set.
        ClearParameters();
    }

    /// <summary>Goes from the lowest state up; the last one that names a screen decides.</summary>
    void ConstructVisibilities()
    {
        m_visibilities.Clear();
        for (int i = 0; i < m_stack.Count; i++)
        {
            // With A, B and C on the stack, C at index 2 hides A and B under HideAll, only B under
            // HideLast, and nothing under other modes. For the lowest state, Math.Max keeps the
            // index at 0 and the loop has nothing to hide.
            int firstHidden = m_stack[i].PushMode switch
            {
                PushMode.HideAll => 0,
                PushMode.HideLast => Math.Max(i - 1, 0),
                _ => i,
            };
            // Hiding comes before showing, so a header listed by both B and C stays visible when C
            // hides B.
            for (int below = firstHidden; below < i; below++) SetVisibilities(m_stack[below].State, false);
            SetVisibilities(m_stack[i].State, true);
        }
    }

    void SetVisibilities(UIState state, bool isVisible)
    {
        for (int i = 0; i < state.Identities.Count; i++)
        {
            // A null entry is reported only when showing. Each state on the stack is shown once
            // per pass, so hiding it needn't report the entry again.
            if (state.Identities[i] != null) m_visibilities[state.Identities[i].Original] = isVisible;
            else if (isVisible) Refuse($"Identity at index {i} in state {state.Name} is null");
        }
    }

    void CreateMissingScreens()
    {
        foreach (var identity in m_visibilities.Keys)
        {
            if (m_identityStates.ContainsKey(identity)) continue;
            // One screen's failure doesn't stop the others. It gets no entry, so later steps pass
            // over it and the next pass tries to create it again.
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
        // Blocks until the template is loaded, since the callbacks of this same pass need the
        // owner.
        var template = load.WaitForResult();
        if (template == null)
            throw new InvalidOperationException($"The instance of identity {identity.Name} is null or invalid", load.Error);
        var screen = template.Clone();
        screen.SetActive(true);
        var owner = screen.Get<UIIdentityOwner>();
        if (owner != null)
        {
            // On success the load handle stays with the identity; on failure the clone is
            // destroyed and the handle released here.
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
            // A screen that no state lists any more counts as invisible, so it gets its hide
            // callback before ApplyVisibilities releases it.
            bool isVisible = m_visibilities.GetValueOrDefault(state.Identity);
            if (state.IsVisible == isVisible) continue;
            if (state.Identity.Owner == null)
            {
                Refuse($"Identity {state.Identity.Name} has no owner");
                continue;
            }

            // Set before the call, so that IsIdentityOpen already gives the new answer inside the
            // callback, and a repeated pass doesn't call it again for the same change.
            state.IsVisible = isVisible;
            state.Identity.Owner.InvokeCallbacks(isVisible);
        }
    }

    /// <summary>False if no action was queued.</summary>
    bool RunPostCommitActions()
    {
        if (m_postCommitActions.Count == 0) return false;
        Log.Message($"[UIStateManager] Executing {m_postCommitActions.Count} post commit actions");
        // Copied and cleared first, because listeners called by an action may queue more; those
        // wait for the next pass.
        Action[] actions = [.. m_postCommitActions];
        m_postCommitActions.Clear();
        foreach (var action in actions) Guard(action, "Error executing post commit action");
        return true;
    }

    void ApplyVisibilities()
    {
        // Works on a copy of the keys, since SetVisibility can lead to a nested commit that alters
        // the dictionary. The entry is removed before the owner is called, so that the nested
        // commit doesn't release the same screen again.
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
            // Reads the current value, which a nested commit may have changed since the loop
            // began.
            if (!m_visibilities.TryGetValue(identity, out bool isVisible)) continue;
            if (identity.Owner != null) identity.Owner.SetVisibility(identity, isVisible, release: false).Forget();
            else Refuse($"Identity {identity.Name} has no owner, cannot set visibility");
        }
    }

    void ResolveExitPromises()
    {
        // The list is emptied before anything is resolved, because code waiting on a promise may
        // change the stack and so come back here.
        Promise[] promises = [.. m_exitPromises];
        m_exitPromises.Clear();
        foreach (var promise in promises) Guard(() => promise.Resolve(), "Error resolving exit promise");
    }

    /// <summary>
    /// Logs an exception with the message around it and lets the caller carry on.
    /// </summary>
    void Guard(Action action, string message)
    {
        try { action(); }
        catch (Exception exception) { Log.Exception(new InvalidOperationException($"[UIStateManager] {message}", exception)); }
    }
}
