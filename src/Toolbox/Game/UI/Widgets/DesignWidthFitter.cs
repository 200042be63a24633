using System.Numerics;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>In a slot that is too narrow, keeps the width that the children were laid out for and scales them down.</summary>
public sealed class DesignWidthFitter : Component, IRectChanged, IParentChanged
{
    [Authored] float m_designWidth = 1080;

    public override void OnEnable() => Apply();

    public void OnRectChanged() => Apply();

    public void OnParentChanged() => Apply();

    public void Apply()
    {
        var rect = Rect.Of(Owner);
        if (!IsActiveAndEnabled || rect == null || rect.Parent == null) return;
        float slot = rect.Parent.Width * (rect.AnchorMax.X - rect.AnchorMin.X);
        if (slot <= 0) return;
        float width = MathF.Max(MathF.Max(1, m_designWidth), slot);
        if (!Mathx.Approximately(rect.SizeDelta.X, width - slot)) rect.SizeDelta = rect.SizeDelta with { X = width - slot };
        Owner.LocalScale = new Vector3(slot / width, slot / width, Owner.LocalScale.Z);
    }
}
