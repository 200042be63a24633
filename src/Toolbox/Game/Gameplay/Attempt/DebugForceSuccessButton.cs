/*
 * Hooks the button on the same object to LevelController.DebugForceSuccess; a click while no
 * controller exists does nothing.
 */
using Engine.UI.Widgets;

namespace Core.Gameplay;

/// <summary>Lets a button win the level.</summary>
public sealed class DebugForceSuccessButton : Component
{
    public override void OnCreate() => Get<Button>()!.Clicked.Add(static () =>
    {
        if (LevelController.Instance != null) LevelController.Instance.DebugForceSuccess();
    });
}
