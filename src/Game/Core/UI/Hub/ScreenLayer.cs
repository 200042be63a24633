namespace Core.UI;

/// <summary>Where a screen is drawn; the number is its canvas's order. Within a layer the one opened last is in front.</summary>
public enum ScreenLayer
{
    /// <summary>The side pages of the menu: above its home page (0), below its bar (20).</summary>
    Pages = 10,

    /// <summary>Features' own screens, over the menu (0) and the HUD (50).</summary>
    Screens = 100,

    Popups = 200,

    /// <summary>Rewards being handed over.</summary>
    Results = 300,

    /// <summary>Tints, notes and progress covers; over the flights (400), under the loading screen (800).</summary>
    Overlays = 500,
}
