using Engine.Maths;
using Engine.Objects;

namespace Engine.UI.Widgets;

/// <summary>Tints a graphic by the control's state, on top of the colour that it was given.</summary>
public sealed class StateTint : Component, IControlLook
{
    Color m_given = Color.White;
    Color? m_shown;

    /// <summary>The control's own graphic if none is named.</summary>
    [Authored] public Graphic? Graphic { get; set; }

    [Authored] public Color Resting { get; set; } = Color.White;

    [Authored] public Color Pressed { get; set; } = new(0.85f, 0.85f, 0.85f);

    [Authored] public Color Hovered { get; set; } = Color.White;

    [Authored] public Color Selected { get; set; } = Color.White;

    [Authored] public Color Disabled { get; set; } = new(0.6f, 0.6f, 0.6f);

    public void Show(ControlState state, bool instantly)
    {
        var graphic = Graphic != null ? Graphic : Get<Control>()!.Graphic;
        if (graphic == null) return;

        // Other code may have changed the colour since.
        if (graphic.Color != m_shown) m_given = graphic.Color;
        var tint = state.IsDisabled ? Disabled
            : state.IsPressed ? Pressed
            : state.IsSelected ? Selected
            : state.IsHovered ? Hovered
            : Resting;
        m_shown = m_given * tint;
        if (!instantly && !state.IsPressed && graphic.Color != m_shown) PastLook.Keep(graphic);
        graphic.Color = m_shown.Value;
    }
}
