using Engine.Input;
using Engine.Logging;
using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>Keyboard focus.</summary>
public sealed partial class EventSystem
{
    SceneObject? m_selected;

    /// <summary>Null while the selected object is switched off.</summary>
    public SceneObject? Selected => m_selected != null && m_selected.IsActive ? m_selected : null;

    public void Select(SceneObject? o)
    {
        if (ReferenceEquals(o, m_selected)) return;
        var old = m_selected;
        m_selected = o;
        Dispatch(old, static (ISelect s) => s.OnDeselect());
        if (ReferenceEquals(o, m_selected)) Dispatch(o, static (ISelect s) => s.OnSelect());
    }

    /// <summary>A press anywhere else ends the selection.</summary>
    void LeaveSelected(SceneObject? pressed)
    {
        if (!ReferenceEquals(m_selected, null) && (pressed == null || !pressed.IsBelow(m_selected))) Select(null);
    }

    void SendKeys()
    {
        if (ReferenceEquals(m_selected, null)) return;
        if (PlayerInput.WasPressed(Key.Enter)) Dispatch(Selected, static (ISubmit s) => s.OnSubmit());
        if (PlayerInput.WasPressed(Key.Escape)) Dispatch(Selected, static (ICancel c) => c.OnCancel());
    }

    static void Dispatch<T>(SceneObject? o, Action<T> call) where T : class
    {
        for (int i = 0; o != null && i < o.Components.Length; i++)
        {
            var component = o.Components[i];
            if (component is not T handler || !component.IsActiveAndEnabled) continue;
            try { call(handler); }
            catch (Exception e) { EngineLog.CallbackFailed(component, typeof(T).Name, e); }
        }
    }
}
