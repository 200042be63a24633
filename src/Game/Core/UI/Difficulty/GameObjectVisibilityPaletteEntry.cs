namespace Core.UI;

/// <summary>An object that is shown where its palette says so or, if inversed, where it doesn't.</summary>
public sealed class GameObjectVisibilityPaletteEntry
{
    [Authored] public SceneObject? Target { get; set; }

    [Authored] public bool Inversed { get; set; }
}
