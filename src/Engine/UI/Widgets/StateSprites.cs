using Engine.Drawing;
using Engine.Objects;

namespace Engine.UI.Widgets;

/// <summary>
/// Swaps an image's sprite by the control's state. In a state without a sprite the image keeps its original one.
/// </summary>
public sealed class StateSprites : Component, IControlLook
{
    Sprite? m_given;
    Sprite? m_shown;

    /// <summary>The control's own picture if none is named.</summary>
    [Authored] public Image? Image { get; set; }

    [Authored] public Sprite? Pressed { get; set; }

    [Authored] public Sprite? Selected { get; set; }

    [Authored] public Sprite? Disabled { get; set; }

    public void Show(ControlState state, bool instantly)
    {
        var image = Image != null ? Image : Get<Control>()!.Graphic as Image;
        if (image == null) return;

        // Other code may have changed the picture since.
        if (!ReferenceEquals(image.Sprite, m_shown)) m_given = image.Sprite;
        var sprite = state.IsDisabled ? Disabled : state.IsPressed ? Pressed : state.IsSelected ? Selected : m_given;
        m_shown = sprite != null ? sprite : m_given;
        if (!instantly && !state.IsPressed && !ReferenceEquals(image.Sprite, m_shown)) PastLook.Keep(image);
        image.Sprite = m_shown;
    }
}
