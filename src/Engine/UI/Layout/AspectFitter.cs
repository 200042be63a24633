using System.Numerics;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Keeps its object's rectangle as small as possible while it covers the parent, in its proportions.</summary>
public sealed class AspectFitter : Component, IRectChanged, IParentChanged
{
    bool m_isFitting;

    /// <summary>Width divided by height.</summary>
    [Authored] public float Ratio { get; set { if (Set(ref field, value)) Fit(); } } = 1;

    public override void OnEnable() => Fit();

    public void OnRectChanged() => Fit();

    public void OnParentChanged() => Fit();

    void Fit()
    {
        var rect = Rect.Of(Owner);
        if (m_isFitting || rect == null || rect.Parent == null || !IsActiveAndEnabled) return;
        m_isFitting = true;

        // Stretched, so that a change of the parent's size is reported.
        (rect.AnchorMin, rect.AnchorMax, rect.AnchoredPosition) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        var room = rect.Parent.Size;
        rect.Size = room.X > room.Y * Ratio ? new Vector2(room.X, room.X / Ratio) : new Vector2(room.Y * Ratio, room.Y);
        m_isFitting = false;
    }
}
