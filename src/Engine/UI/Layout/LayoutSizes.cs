using Engine.Logging;

namespace Engine.UI.Layout;

/// <summary>The sizes that an element requests along one axis. A negative minimum or preferred size means unspecified.</summary>
/// <param name="Min">Never smaller than this.</param>
/// <param name="Preferred">As large as this if there is room.</param>
/// <param name="Flexible">Its share of what is left when everything has its preferred size.</param>
public readonly record struct LayoutSizes(float Min = -1, float Preferred = -1, float Flexible = 0)
{
    /// <summary>
    /// The sizes that a rectangle's components ask for: their maximum, unless a <see cref="LayoutElement"/> overrides it.
    /// </summary>
    public static LayoutSizes Of(Rect rect, Axis axis)
    {
        var (wanted, ruled) = (default(LayoutSizes), new LayoutSizes(-1));
        foreach (var component in rect.Owner.Components)
        {
            if (component is not ILayoutSizes source || !component.IsActiveAndEnabled) continue;
            try
            {
                var sizes = source.GetSizes(axis);
                if (component is LayoutElement) ruled = sizes;
                else wanted = wanted.Or(sizes);
            }
            catch (Exception e) { EngineLog.CallbackFailed(component, nameof(ILayoutSizes.GetSizes), e); }
        }

        float min = ruled.Min >= 0 ? ruled.Min : wanted.Min;
        float preferred = ruled.Preferred >= 0 ? ruled.Preferred : wanted.Preferred;
        return new(min, MathF.Max(min, preferred), wanted.Flexible);
    }

    /// <summary>The larger of each.</summary>
    internal LayoutSizes Or(LayoutSizes other) =>
        new(MathF.Max(Min, other.Min), MathF.Max(Preferred, other.Preferred), MathF.Max(Flexible, other.Flexible));

    internal LayoutSizes And(LayoutSizes other, float spacing) =>
        new(Min + other.Min + spacing, Preferred + other.Preferred + spacing, Flexible + other.Flexible);
}
