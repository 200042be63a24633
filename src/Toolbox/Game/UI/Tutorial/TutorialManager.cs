namespace Core.UI;

/// <summary>Lets a button close the overlay that this component is on.</summary>
public sealed class TutorialManager : Component
{
    [Callable]
    public void CloseOverlay() => Owner.SetActive(false);
}
