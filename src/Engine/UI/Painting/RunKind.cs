namespace Engine.UI.Painting;

/// <summary>
/// How much the shader of a run has to be able to do. Backgrounds fill most of the screen's pixels, so they don't share a
/// shader with all the small things that need more.
/// </summary>
enum RunKind
{
    /// <summary>Pictures from one texture, upright and unmasked.</summary>
    Plain,

    Full,

    /// <summary>Cut by masks in the shape of a picture, too.</summary>
    Shaped,
}
