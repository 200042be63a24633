namespace Engine.UI;

/// <summary>Graphics that are drawn one right after the other: those of a root canvas, or of one that overrides its sorting.</summary>
sealed class Sheet(Canvas canvas)
{
    public Canvas Canvas { get; } = canvas;

    /// <summary>From back to front.</summary>
    public List<Graphic> Graphics { get; } = [];
}
