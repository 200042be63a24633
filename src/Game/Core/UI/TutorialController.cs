namespace Core.UI;

/// <summary>Shows new players how to play. There is no tutorial yet.</summary>
public sealed class TutorialController : Component
{
    public static TutorialController? Instance => null;

    public bool isTutorialActive => false;

    public bool IsInputLocked => false;

    public void TryShowTutorial(int level) { }

    public void HideTutorial() { }
}
