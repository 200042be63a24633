using System.Numerics;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Keeps the aspect ratio of its object's rectangle. It is applied immediately when the size changes.</summary>
public sealed class AspectFitter : Component, IRectChanged, IParentChanged
{
    bool m_isFitting;

    [Authored] public AspectMode Mode { get; set { if (Set(ref field, value)) Fit(); } }

    /// <summary>Width divided by height.</summary>
    [Authored] public float Ratio { get; set { if (Set(ref field, MathF.Max(value, 0.001f))) Fit(); } } = 1;

    public override void OnEnable() => Fit();

    public void OnRectChanged() => Fit();

    public void OnParentChanged() => Fit();

    void Fit()
    {
        var rect = Rect.Of(Owner);
        if (m_isFitting || rect == null || !IsActiveAndEnabled) return;
        m_isFitting = true;
        if (Mode == AspectMode.WidthSetsHeight) rect.Height = rect.Width / Ratio;
        else if (Mode == AspectMode.HeightSetsWidth) rect.Width = rect.Height * Ratio;
        else FitToParent(rect);
        m_isFitting = false;
    }

    void FitToParent(Rect rect)
    {
        var parent = rect.Parent;
        if (parent == null) return;

        // Stretched, so that a change of the parent's size is reported.
        (rect.AnchorMin, rect.AnchorMax, rect.AnchoredPosition) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        var room = parent.Size;
        bool isParentWider = room.X > room.Y * Ratio;
        bool takesHeight = Mode == AspectMode.FitInParent ? isParentWider : !isParentWider;
        rect.Size = takesHeight ? new Vector2(room.Y * Ratio, room.Y) : new Vector2(room.X, room.X / Ratio);
    }
}

public enum AspectMode
{
    WidthSetsHeight,
    HeightSetsWidth,

    /// <summary>As large as possible within the parent.</summary>
    FitInParent,

    /// <summary>As small as possible while it covers the parent.</summary>
    CoverParent,
}
