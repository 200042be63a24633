using Engine.Objects;

namespace Foundation.UIStates;

/// <summary>Screens that belong together, such as a shop with its header.</summary>
public sealed class UIState : DataAsset
{
    [Authored] string m_analyticsName = "";

    [Authored] public List<UIIdentity> Identities { get; } = [];

    /// <summary>The name by which <see cref="UIStates"/> finds the state.</summary>
    [Authored] public string VariableName { get; set; } = "";

    /// <summary>Whether it is reported when players come and go.</summary>
    [Authored] public bool SendAnalytics { get; set; }

    public string AnalyticsName =>
        !string.IsNullOrWhiteSpace(m_analyticsName) ? m_analyticsName
        : !string.IsNullOrWhiteSpace(VariableName) ? VariableName
        : Name;

    public bool IsOpen => UIStateManager.Instance.IsStateInStack(this);

    [Callable]
    public void Enter() => Push(PushMode.HideLast);

    [Callable]
    public void Push(PushMode pushMode) => UIStateManager.Instance.PushState(this, pushMode);

    [Callable]
    public void Pop() => UIStateManager.Instance.RemoveState(this);
}
