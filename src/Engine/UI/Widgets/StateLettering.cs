using Engine.Objects;

namespace Engine.UI.Widgets;

/// <summary>
/// Changes a label's style by the control's state. In a state without a style the label keeps its original one.
/// </summary>
public sealed class StateLettering : Component, IControlLook
{
    TextStyle? m_given;
    TextStyle? m_shown;

    [Authored] public Text Label { get; set; } = null!;

    [Authored] public TextStyle? Selected { get; set; }

    [Authored] public TextStyle? Disabled { get; set; }

    public void Show(ControlState state, bool instantly)
    {
        if (Label == null) return;

        // Other code may have changed the style since.
        if (!ReferenceEquals(Label.Style, m_shown)) m_given = Label.Style;
        var style = state.IsDisabled ? Disabled : state.IsSelected ? Selected : m_given;
        m_shown = style != null ? style : m_given;
        if (!instantly && !ReferenceEquals(Label.Style, m_shown)) PastLook.Keep(Label);
        Label.Style = m_shown;
    }
}
