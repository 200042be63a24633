namespace Engine.UI.Events;

/// <summary>The object became the one that keys go to, or stopped being it.</summary>
public interface ISelect
{
    void OnSelect();

    void OnDeselect();
}
