namespace Engine.UI;

/// <summary>Implemented by components that depend on the size of their object's rectangle.</summary>
public interface IRectChanged
{
    /// <summary>The size or the pivot changed; called inside the change, while the component runs.</summary>
    void OnRectChanged();
}
