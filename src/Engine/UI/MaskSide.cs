namespace Engine.UI;

/// <summary>Whether a graphic shows inside or outside the nearest mask above it.</summary>
public enum MaskSide
{
    Inside,

    /// <summary>Only where the nearest mask hides things; the masks around that one cut as always.</summary>
    Outside,

    /// <summary>Masks are ignored.</summary>
    Unmasked,
}
