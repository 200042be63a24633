using System.Numerics;
using Engine.Logging;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>Keeps the object's position and its rectangle in sync, whichever is written.</summary>
public sealed partial class Rect
{
    /// <summary>Where the pivot lies, in the parent's space, while the anchored position is zero.</summary>
    Vector2 Origin => ParentArea.At(Vector2.Lerp(m_anchorMin, m_anchorMax, m_pivot));

    void ILayoutPlace.OnAttached()
    {
        ReadPosition();
        Place();
    }

    void ILayoutPlace.OnPositionWritten() => ReadPosition();

    void ILayoutPlace.OnParentReplaced(bool worldPlaceKept)
    {
        if (worldPlaceKept) ReadPosition();
        Place();
    }

    void ReadPosition()
    {
        var position = Owner.LocalPosition;
        m_anchoredPosition = new Vector2(position.X, position.Y) - Origin;
    }

    /// <summary>Applies all values to the object and, if the rectangle has changed, to its children.</summary>
    void Place()
    {
        var size = FrameSize + m_sizeDelta;
        var area = new Area(-size * m_pivot, size);
        Owner.MoveLocally(new Vector3(Origin + m_anchoredPosition, Owner.LocalPosition.Z));
        if (area == m_area) return;
        m_area = area;
        foreach (var child in Owner.Children)
        {
            var rect = Of(child);
            if (rect != null) rect.Place();
        }

        Notify();
    }

    void Notify()
    {
        foreach (var component in Owner.Components)
        {
            if (!component.IsRunning || component is not IRectChanged listener) continue;
            try { listener.OnRectChanged(); }
            catch (Exception e) { EngineLog.CallbackFailed(component, nameof(IRectChanged.OnRectChanged), e); }
        }

        Layouts.MakeRoom(this);
    }
}
