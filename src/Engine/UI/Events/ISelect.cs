namespace Engine.UI.Events;

/// <summary>The object gained or lost the keyboard focus.</summary>
public interface ISelect
{
    void OnSelect();

    void OnDeselect();
}
