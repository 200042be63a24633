using Core.Gameplay;

namespace Core.UI;

/// <summary>Introduces each new kind of toy. There is no popup for it yet.</summary>
public sealed class ObstacleTutorialController : Component
{
    public static ObstacleTutorialController? Instance => null;

    public Promise MaybeShowForLevel(int level, Level builtLevel) => Promise.Resolved();
}
