using Engine.Objects;

namespace Engine.UI.Widgets;

/// <summary>Switches an object on while the control is selected: a ring, a tick.</summary>
public sealed class SelectedMark : Component, IControlLook
{
    [Authored] public SceneObject Mark { get; set; } = null!;

    public void Show(ControlState state, bool instantly)
    {
        if (Mark != null) Mark.SetActive(state.IsSelected);
    }
}
