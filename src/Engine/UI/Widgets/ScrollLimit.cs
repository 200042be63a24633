namespace Engine.UI.Widgets;

/// <summary>What happens at the end of a scroll view.</summary>
public enum ScrollLimit
{
    /// <summary>The content gives a little and springs back.</summary>
    Elastic,

    /// <summary>The content stops dead.</summary>
    Clamped,

    /// <summary>There is no end.</summary>
    None,
}
