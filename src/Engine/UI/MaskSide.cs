namespace Engine.UI;

/// <summary>Which side of the nearest mask above shows a graphic.</summary>
public enum MaskSide
{
    Inside,

    /// <summary>Only where the nearest mask hides things; the masks around that one cut as always.</summary>
    Outside,

    /// <summary>Masks are ignored.</summary>
    Unmasked,
}
