namespace Engine.Objects;

/// <summary>
/// A component that decides where its object stands within its parent. There is at most one on an object;
/// it is notified of every change that others make to the place.
/// </summary>
interface ILayoutPlace
{
    /// <summary>The component has just joined its object.</summary>
    void OnAttached();

    /// <summary><see cref="SceneObject.LocalPosition"/> was written; the layout's values must be updated to match it.</summary>
    void OnPositionWritten();

    /// <summary>The object has another parent. If its place in the world was kept, the local position is already right.</summary>
    void OnParentReplaced(bool worldPlaceKept);
}
