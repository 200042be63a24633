namespace Engine.UI;

/// <summary>What happens to letters for which there is no room.</summary>
public enum TextOverflow
{
    /// <summary>They reach beyond the rectangle.</summary>
    Visible,

    /// <summary>They are left out, and three dots say so.</summary>
    Ellipsis,

    /// <summary>They are left out.</summary>
    Hidden,
}
