namespace Engine.UI;

/// <summary>What happens to text that doesn't fit.</summary>
public enum TextOverflow
{
    /// <summary>They reach beyond the rectangle.</summary>
    Visible,

    /// <summary>They are left out, and three dots say so.</summary>
    Ellipsis,

    /// <summary>They are left out.</summary>
    Hidden,
}
