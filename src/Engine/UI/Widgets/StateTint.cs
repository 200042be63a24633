using Engine.Maths;
using Engine.Objects;

namespace Engine.UI.Widgets;

/// <summary>Colours a graphic by the control's state.</summary>
public sealed class StateTint : Component, IControlLook
{
    /// <summary>The control's own graphic if none is named.</summary>
    [Authored] public Graphic? Graphic { get; set; }

    [Authored] public Color Normal { get; set; } = Color.White;

    [Authored] public Color Pressed { get; set; } = new(0.85f, 0.85f, 0.85f);

    [Authored] public Color Selected { get; set; } = Color.White;

    [Authored] public Color Disabled { get; set; } = new(0.6f, 0.6f, 0.6f);

    public void Show(ControlState state, bool instantly)
    {
        var graphic = Graphic != null ? Graphic : Get<Control>()!.Graphic;
        if (graphic == null) return;
        graphic.Color = state.IsDisabled ? Disabled : state.IsPressed ? Pressed : state.IsSelected ? Selected : Normal;
    }
}
