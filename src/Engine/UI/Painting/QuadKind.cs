namespace Engine.UI.Painting;

/// <summary>How the shader fills a quad.</summary>
enum QuadKind : byte
{
    /// <summary>With a part of a picture.</summary>
    Picture,

    /// <summary>With the inside of a glyph, from its distance field.</summary>
    Letter,

    /// <summary>With what shows around a glyph: its outline over its shadow.</summary>
    LetterRim,
}
