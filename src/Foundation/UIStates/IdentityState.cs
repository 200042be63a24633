namespace Foundation.UIStates;

/// <summary>A screen that some state on the stack lists.</summary>
public sealed class IdentityState
{
    internal IdentityState(UIIdentity identity) => Identity = identity;

    public UIIdentity Identity { get; }

    /// <summary>What its listeners were told last.</summary>
    public bool IsVisible { get; internal set; }
}
