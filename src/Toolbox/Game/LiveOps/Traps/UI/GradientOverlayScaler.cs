using System.Numerics;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.Traps;

/// <summary>
/// Passes the size of its rectangle to the shader of the graphic on the same object, through a copy of its material.
/// </summary>
public sealed class GradientOverlayScaler : Component, IRectChanged
{
    static readonly ShaderProperty s_rectSize = new("_RectSize");

    Material? m_runtimeMaterial;

    public override void OnEnable() => Apply();

    public void OnRectChanged() => Apply();

    public override void OnDestroy()
    {
        if (m_runtimeMaterial != null) m_runtimeMaterial.Destroy();
    }

    void Apply()
    {
        if (!Owner.TryGet(out Graphic? graphic) || graphic.Material == null || graphic.Rect.Size is not { X: > 0, Y: > 0 } size)
            return;
        if (m_runtimeMaterial == null) graphic.Material = m_runtimeMaterial = new Material(graphic.Material);
        m_runtimeMaterial.Values.Set(s_rectSize, new Vector4(size, 0, 0));
    }
}
