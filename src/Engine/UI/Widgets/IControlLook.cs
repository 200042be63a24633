namespace Engine.UI.Widgets;

/// <summary>Implemented by the components beside a control that show its state. Without any it always looks the same.</summary>
public interface IControlLook
{
    /// <param name="state">The state from now on.</param>
    /// <param name="instantly">The control has just appeared, so nothing should move.</param>
    void Show(ControlState state, bool instantly);
}
