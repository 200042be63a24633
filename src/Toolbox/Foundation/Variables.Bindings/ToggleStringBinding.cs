/*
 * Shows the variable on creation and on each change event, and writes the on or off string when
 * the toggle changes. Showing doesn't notify, so it never writes back.
 */
using Engine.UI.Widgets;

namespace Foundation;

/// <summary>A toggle bound to a string variable, with one value for on and one for off.</summary>
public sealed class ToggleStringBinding : Component, IEventHandler<ChangeEvent<string>>
{
    [Authored] Toggle m_toggle = null!;
    [Authored] StringVariable m_variable = null!;
    [Authored] string m_offValue = "";
    [Authored] string m_onValue = "";

    public override void OnCreate()
    {
        Show(m_variable.Value);
        m_variable.AddValueChangedListener(this);
        m_toggle.Changed.Add(isOn => m_variable.Value = isOn ? m_onValue : m_offValue);
    }

    public override void OnDestroy() => m_variable.RemoveValueChangedListener(this);

    public void OnEventReceived(ref ChangeEvent<string> evt) => Show(evt.NewValue);

    /// <summary>
    /// Case is ignored. Any string other than the on value shows as off, yet stays in the variable.
    /// </summary>
    void Show(string? value) => m_toggle.SetWithoutNotify(string.Equals(value, m_onValue, StringComparison.OrdinalIgnoreCase));
}
