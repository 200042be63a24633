namespace Engine.UI.Painting;

/// <summary>
/// The shader variant that a run needs. Backgrounds cover most of the screen, so they get a cheaper shader than the small
/// graphics that need more features.
/// </summary>
enum RunKind
{
    /// <summary>Pictures from one texture, upright and unmasked.</summary>
    Plain,

    Full,

    /// <summary>Cut by masks in the shape of a picture, too.</summary>
    Shaped,
}
