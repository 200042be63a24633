namespace Engine.Objects;

/// <summary>Implemented by components that need a callback when their object's ancestors change.</summary>
public interface IParentChanged
{
    void OnParentChanged();
}
