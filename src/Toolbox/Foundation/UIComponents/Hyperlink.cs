using Engine.Device;
using Engine.UI.Events;

namespace Foundation.UIComponents;

/// <summary>Opens a page in the player's browser when its object is tapped.</summary>
public sealed class Hyperlink : Component, IPointerClick
{
    /// <summary>The game's home page unless another is authored.</summary>
    [Authored] public string URL { get; set; } = "https://topplebeach.example";

    void IPointerClick.OnPointerClick(PointerEvent e)
    {
        Log.Message($"Opening URL: {URL}", this);
        Platform.Browser.Open(URL);
    }
}
