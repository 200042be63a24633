namespace Engine.Content;

/// <summary>How much of a frame the <see cref="Catalogue"/> may take for requests that aren't waited for synchronously.</summary>
public enum LoadingPriority
{
    /// <summary>One request a frame.</summary>
    Low,

    /// <summary>A few requests a frame.</summary>
    BelowNormal,

    Normal,
    High,
}
