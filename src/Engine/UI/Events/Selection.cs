using Engine.Input;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>The object that has the keyboard focus.</summary>
public static class Selection
{
    static SceneObject? s_selected;

    static Selection() => FreshStart.Add(static () => s_selected = null);

    /// <summary>Null while the selected object is switched off.</summary>
    public static SceneObject? Current => s_selected != null && s_selected.IsActive ? s_selected : null;

    public static void Select(SceneObject? o)
    {
        if (ReferenceEquals(o, s_selected)) return;
        var old = s_selected;
        s_selected = o;
        Dispatch(old, static (ISelect s) => s.OnDeselect());
        if (ReferenceEquals(o, s_selected)) Dispatch(o, static (ISelect s) => s.OnSelect());
    }

    /// <summary>A press anywhere else ends the selection.</summary>
    internal static void LeaveAt(SceneObject? pressed)
    {
        if (!ReferenceEquals(s_selected, null) && (pressed == null || !pressed.IsBelow(s_selected))) Select(null);
    }

    internal static void SendKeys()
    {
        if (ReferenceEquals(s_selected, null)) return;
        if (PlayerInput.WasPressed(Key.Enter)) Dispatch(Current, static (ISubmit s) => s.OnSubmit());
        if (PlayerInput.WasPressed(Key.Escape)) Dispatch(Current, static (ICancel c) => c.OnCancel());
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

/// <summary>The object gained or lost the keyboard focus.</summary>
public interface ISelect
{
    void OnSelect();

    void OnDeselect();
}

/// <summary>Enter was pressed while the object was selected.</summary>
public interface ISubmit
{
    void OnSubmit();
}

/// <summary>Escape was pressed while the object was selected.</summary>
public interface ICancel
{
    void OnCancel();
}
