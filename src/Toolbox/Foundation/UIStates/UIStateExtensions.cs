using System.Runtime.CompilerServices;

namespace Foundation.UIStates;

/// <summary>Shortcuts to open and close states. Failures are logged, and endless recursion between screens is stopped.</summary>
public static class UIStateExtensions
{
    const int MaxDepth = 4;

    static int s_currentDepth;

    public static void Enter(this UIState state) =>
        Run(state, static state => UIStateManager.Instance.PushState(state, PushMode.HideLast));

    public static void Exit(this UIState state) => Run(state, static state => UIStateManager.Instance.RemoveState(state));

    public static void Push(this UIState state, PushMode pushMode) =>
        Run(state, state => UIStateManager.Instance.PushState(state, pushMode));

    public static void Pop(this UIState state) => Run(state, static state => UIStateManager.Instance.RemoveState(state));

    static void Run(UIState state, Action<UIState> action, [CallerMemberName] string operation = "")
    {
        if (s_currentDepth >= MaxDepth)
        {
            string name = state != null ? state.Name : "unknown";
            Log.Exception(new InvalidOperationException(
                $"Max depth reached, cannot {operation.ToLowerInvariant()} state {name}"));
            return;
        }

        s_currentDepth++;
        try { action(state); }
        catch (Exception exception) { Log.Exception(exception); }
        finally { s_currentDepth--; }
    }
}
