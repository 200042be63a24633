using System.Numerics;
using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>Passes the position of an elliptic hole to a dark overlay's material, in the units of the hole's parent.</summary>
public sealed class CircleHole : Component
{
    static readonly ShaderProperty s_holePos = new("_HolePos"), s_holeSize = new("_HoleSize"), s_overlaySize = new("_OverlaySize");

    [Authored] Rect? m_circleRect;
    [Authored] Material? m_overlayMaterial;

    public override void OnLateUpdate()
    {
        if (m_circleRect == null || m_overlayMaterial == null) return;
        var values = m_overlayMaterial.Values;
        values.Set(s_holePos, new Vector4(m_circleRect.AnchoredPosition, 0, 0));
        values.Set(s_holeSize, new Vector4(m_circleRect.Size * m_circleRect.Owner.LocalScale.AsVector2(), 0, 0));
        if (m_circleRect.Parent != null) values.Set(s_overlaySize, new Vector4(m_circleRect.Parent.Size, 0, 0));
    }
}
