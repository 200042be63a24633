using System.Numerics;
using Engine.UI;
using Engine.UI.Events;

namespace Core.UI;

/// <summary>Lets touches through the elliptic hole of an overlay, except while the tutorial locks the input.</summary>
public sealed class HoleRaycastFilter : Component, ITouchFilter
{
    [Authored] Rect? m_holeMarker;

    /// <summary>Zero for the marker's own size.</summary>
    [Authored] Vector2 m_holeSizeOverride;

    /// <summary>What the hole is moved over in its first frame, if anything.</summary>
    [Authored] SceneObject? m_boosterTransform;

    public override void OnStart()
    {
        if (m_holeMarker != null && m_boosterTransform != null) m_holeMarker.Owner.Position = m_boosterTransform.Position;
    }

    public bool TakesTouch(Vector2 screenPoint)
    {
        if (TutorialController.Instance != null && TutorialController.Instance.IsInputLocked) return true;
        if (m_holeMarker == null || !Owner.TryGet(out Rect? overlay)) return true;
        if (!overlay.TryFromScreen(screenPoint, out var point)) return true;
        var size = m_holeSizeOverride != Vector2.Zero
            ? m_holeSizeOverride
            : m_holeMarker.Size * m_holeMarker.Owner.LocalScale.AsVector2();
        return size.X <= 0 || size.Y <= 0 || ((point - m_holeMarker.AnchoredPosition) / (size / 2)).Length() > 1;
    }
}
