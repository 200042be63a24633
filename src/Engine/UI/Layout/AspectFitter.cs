using System.Numerics;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Keeps the aspect ratio of its object's rectangle. It is applied immediately when the size changes.</summary>
public sealed class AspectFitter : Component, IRectChanged, IParentChanged
{
    AspectMode m_mode;
    float m_ratio = 1;
    bool m_isFitting;

    [Authored] public AspectMode Mode { get => m_mode; set => Change(ref m_mode, value); }

    /// <summary>Width divided by height.</summary>
    [Authored] public float Ratio { get => m_ratio; set => Change(ref m_ratio, MathF.Max(value, 0.001f)); }

    public override void OnEnable() => Fit();

    public void OnRectChanged() => Fit();

    public void OnParentChanged() => Fit();

    void Fit()
    {
        var rect = Rect.Of(Owner);
        if (m_isFitting || rect == null || !IsActiveAndEnabled) return;
        m_isFitting = true;
        if (m_mode == AspectMode.WidthSetsHeight) rect.Height = rect.Width / m_ratio;
        else if (m_mode == AspectMode.HeightSetsWidth) rect.Width = rect.Height * m_ratio;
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
        bool isParentWider = room.X > room.Y * m_ratio;
        bool takesHeight = m_mode == AspectMode.FitInParent ? isParentWider : !isParentWider;
        rect.Size = takesHeight ? new Vector2(room.Y * m_ratio, room.Y) : new Vector2(room.X, room.X / m_ratio);
    }

    void Change<T>(ref T field, T value) where T : struct
    {
        if (field.Equals(value)) return;
        field = value;
        Fit();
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
