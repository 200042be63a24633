namespace Engine.UI.Events;

/// <summary>Escape was pressed while the object was selected.</summary>
public interface ICancel
{
    void OnCancel();
}
