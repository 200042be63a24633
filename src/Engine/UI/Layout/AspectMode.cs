namespace Engine.UI.Layout;

public enum AspectMode
{
    WidthSetsHeight,
    HeightSetsWidth,

    /// <summary>As large as possible within the parent.</summary>
    FitInParent,

    /// <summary>As small as possible while it covers the parent.</summary>
    CoverParent,
}
