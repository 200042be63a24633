namespace Foundation.UIStates;

/// <summary>A screen that some state on the stack lists.</summary>
public sealed class IdentityState
{
    internal IdentityState(UIIdentity identity) => Identity = identity;

    public UIIdentity Identity { get; }

    /// <summary>The visibility that its listeners were last notified of.</summary>
    public bool IsVisible { get; internal set; }
}
