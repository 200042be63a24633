namespace Engine.UI;

/// <summary>What happens to text that doesn't fit.</summary>
public enum TextOverflow
{
    /// <summary>Letters reach beyond the rectangle.</summary>
    Visible,

    /// <summary>What doesn't fit is left out, and three dots say so.</summary>
    Ellipsis,

    /// <summary>What doesn't fit is left out.</summary>
    Hidden,
}
