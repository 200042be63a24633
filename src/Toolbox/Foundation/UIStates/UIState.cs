namespace Foundation.UIStates;

/// <summary>Screens that belong together, such as a shop with its header.</summary>
public sealed class UIState : DataAsset
{
    [Authored] List<UIIdentity> m_identities = new(4);
    [Authored] UILayer m_layer;
    [Authored] string m_analyticsName = "";

    /// <summary>The name by which <see cref="UIStates"/> finds the state.</summary>
    [Authored] public string VariableName { get; set; } = "";

    /// <summary>Whether entering and leaving the state is reported to analytics.</summary>
    [Authored] public bool SendAnalytics { get; set; }

    /// <summary>The canonical instance among all assets of this name.</summary>
    public UIState Original => Originals.Of(this);

    public List<UIIdentity> Identities
    {
        get => Original.m_identities;
        set => Original.m_identities = value;
    }

    public UILayer Layer
    {
        get => Original.m_layer;
        set => Original.m_layer = value;
    }

    public string AnalyticsName =>
        !string.IsNullOrWhiteSpace(m_analyticsName) ? m_analyticsName
        : !string.IsNullOrWhiteSpace(VariableName) ? VariableName
        : Name;

    public bool IsOpen => UIStateManager.Instance.IsStateInStack(this);
}

/// <summary>A state's layer. The stack ignores it; screens can query it.</summary>
public enum UILayer
{
    One = 0,
    Two = 1,
    Three = 2,
    Four = 3,
    Five = 4,
}
