namespace Foundation.UIStates;

/// <summary>For buttons that close whatever is on top.</summary>
public sealed class UIStackPopper : Component
{
    [Callable]
    public void Pop() => UIStateManager.Instance.PopState();
}
