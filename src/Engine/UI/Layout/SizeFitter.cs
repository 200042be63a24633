using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Resizes its object to fit its content.</summary>
public sealed class SizeFitter : Component
{
    [Authored] public FitMode Horizontal { get; set { if (Set(ref field, value)) Layouts.SetDirty(Owner); } }

    [Authored] public FitMode Vertical { get; set { if (Set(ref field, value)) Layouts.SetDirty(Owner); } }

    public override void OnEnable() => Layouts.SetDirty(Owner);

    internal static SizeFitter? Of(Rect rect)
    {
        var fitter = rect.Owner.Get<SizeFitter>();
        return fitter != null && fitter.IsActiveAndEnabled ? fitter : null;
    }

    /// <summary>The size along an axis, or a negative value if it is free.</summary>
    internal float Wanted(Rect rect, Axis axis) => (axis == Axis.Horizontal ? Horizontal : Vertical) switch
    {
        FitMode.Min => LayoutSizes.Of(rect, axis).Min,
        FitMode.Preferred => LayoutSizes.Of(rect, axis).Preferred,
        _ => -1,
    };

    internal void Fit(Rect rect, Axis axis)
    {
        float size = Wanted(rect, axis);
        if (size < 0) return;
        if (axis == Axis.Horizontal) rect.Width = size;
        else rect.Height = size;
    }
}

/// <summary>Which of an object's layout sizes a fitter applies.</summary>
public enum FitMode
{
    Free,
    Min,
    Preferred,
}
