namespace Engine.Objects;

/// <summary>Implemented by components that depend on what stands above them in the tree.</summary>
public interface IParentChanged
{
    void OnParentChanged();
}
