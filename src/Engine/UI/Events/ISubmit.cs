namespace Engine.UI.Events;

/// <summary>Enter was pressed while the object was selected.</summary>
public interface ISubmit
{
    void OnSubmit();
}
