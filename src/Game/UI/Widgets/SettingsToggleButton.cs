using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>A button that switches a setting on and off, and shows one of two objects for it.</summary>
public sealed class SettingsToggleButton : Button
{
    [Authored] SceneObject? m_onVisual;
    [Authored] SceneObject? m_offVisual;
    [Authored] BoolVariable m_settingsVariable = null!;

    public override void OnStart()
    {
        base.OnStart();
        Clicked.Add(Switch);
    }

    public override void OnEnable()
    {
        base.OnEnable();
        Redraw();
    }

    void Switch()
    {
        PastLook.Keep(Owner);
        m_settingsVariable.Value = !m_settingsVariable.Value;
        Redraw();
    }

    void Redraw()
    {
        if (m_onVisual != null) m_onVisual.SetActive(m_settingsVariable.Value);
        if (m_offVisual != null) m_offVisual.SetActive(!m_settingsVariable.Value);
    }
}
