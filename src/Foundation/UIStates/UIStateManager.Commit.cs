using Engine.Assets;
using Engine.Objects;

namespace Foundation.UIStates;

/// <summary>
/// How a changed stack reaches the screen: listeners hear first, then the screens come and go. What listeners change meanwhile
/// joins the same round.
/// </summary>
public sealed partial class UIStateManager
{
    const int MaxCommitIterations = 4;

    /// <summary>Each screen that some state lists, and whether its listeners were last told that it is shown.</summary>
    readonly Dictionary<UIIdentity, bool> m_shown = [];

    readonly Dictionary<UIIdentity, bool> m_wanted = [];
    readonly Dictionary<string, object> m_parameters = [];
    readonly List<Action> m_postponed = [];
    bool m_isCommitting;

    /// <summary>Hands something to those who hear of the next change.</summary>
    public static void SetParameter(string key, object value) => Instance.m_parameters[key] = value;

    public static T GetParameter<T>(string key) =>
        TryGetParameter(key, out T? value) ? value! : throw new KeyNotFoundException($"Parameter {key} does not exist");

    public static bool TryGetParameter<T>(string key, out T? value)
    {
        value = default;
        if (!Instance.m_parameters.TryGetValue(key, out object? stored)) return false;
        value = stored is T typed
            ? typed
            : throw new InvalidCastException($"Parameter {key} is not of type {typeof(T).Name}. Value is {stored.GetType().Name}");
        return true;
    }

    public void ClearParameters() => m_parameters.Clear();

    void Change(Action change)
    {
        if (m_isCommitting)
        {
            m_postponed.Add(change);
            return;
        }

        change();
        m_isCommitting = true;
        try
        {
            TellListeners();
            for (int i = 1; m_postponed.Count > 0; i++)
            {
                if (i > MaxCommitIterations)
                    throw new InvalidOperationException($"Max commit iterations reached ({MaxCommitIterations}), possible infinite loop");
                Action[] postponed = [.. m_postponed];
                m_postponed.Clear();
                foreach (var action in postponed) Guard(action, "Error executing post commit action");
                TellListeners();
            }
        }
        finally
        {
            m_isCommitting = false;
            m_postponed.Clear();
        }

        ShowAndHide();
        ClearParameters();
    }

    void TellListeners()
    {
        FindWanted();
        foreach (var identity in m_wanted.Keys)
        {
            if (m_shown.ContainsKey(identity)) continue;
            Guard(() => MakeOwner(identity), $"Error showing identity {identity.Name}");
            if (identity.Owner != null) m_shown.Add(identity, false);
        }

        foreach (var identity in m_shown.Keys.ToArray())
        {
            bool isWanted = m_wanted.GetValueOrDefault(identity);
            if (m_shown[identity] == isWanted || identity.Owner == null) continue;
            m_shown[identity] = isWanted;
            if (isWanted) identity.Owner.TellShown();
            else identity.Owner.TellHidden();
        }
    }

    /// <summary>Goes from the lowest state up; whoever touches a screen last decides.</summary>
    void FindWanted()
    {
        m_wanted.Clear();
        for (int i = 0; i < m_stack.Count; i++)
        {
            int firstHidden = m_stack[i].PushMode switch
            {
                PushMode.HideAll => 0,
                PushMode.HideLast => Math.Max(i - 1, 0),
                _ => i,
            };
            for (int below = firstHidden; below < i; below++) Want(m_stack[below], false);
            Want(m_stack[i], true);
        }

        void Want(UIStackFrame frame, bool isShown)
        {
            foreach (var identity in frame.State.Identities) m_wanted[identity] = isShown;
        }
    }

    static void MakeOwner(UIIdentity identity)
    {
        if (identity.Owner != null) return;
        if (identity.PrefabReference is not { IsValid: true } reference)
            throw new InvalidOperationException($"Identity {identity.Name} has no owner and no template to make one of");
        var screen = Assets.Load<SceneObject>(reference.Key).Clone();
        screen.SetActive(true);
        var owner = screen.Get<UIIdentityOwner>();
        if (owner != null)
        {
            owner.UpdateOwner();
            return;
        }

        screen.Destroy();
        throw new InvalidOperationException($"The template of identity {identity.Name} has no {nameof(UIIdentityOwner)}");
    }

    void ShowAndHide()
    {
        bool wantsMemory = false;
        foreach (var identity in m_shown.Keys.ToArray())
        {
            bool isListed = m_wanted.TryGetValue(identity, out bool isWanted);
            if (!isListed)
            {
                m_shown.Remove(identity);
                wantsMemory |= identity.ReleaseOnHide == ReleaseMode.ReleaseOnHideWithForcedUnload;
            }

            if (identity.Owner != null) identity.Owner.SetVisibility(isWanted, release: !isListed).Forget();
        }

        if (wantsMemory) GCUtility.RequestUnloadUnusedAssets();
    }

    void Guard(Action action, string message)
    {
        try { action(); }
        catch (Exception exception) { m_logger.LogException(new InvalidOperationException(message, exception)); }
    }
}
