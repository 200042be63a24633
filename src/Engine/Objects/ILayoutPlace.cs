namespace Engine.Objects;

/// <summary>
/// A component that controls its object's position within the parent. An object has at most one; it is notified whenever other
/// code moves the object.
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
