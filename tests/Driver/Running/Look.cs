namespace Driver;

/// <summary>A display variant in which an unchanged script can be played.</summary>
enum Look
{
    AsWritten,

    /// <summary>Each shot is taken in a wide window.</summary>
    Wide,

    /// <summary>The game runs in Turkish, and the script's expectations of English texts are ignored.</summary>
    Turkish,

    /// <summary>Notes where everything stands on each shot, for <see cref="Resized"/>.</summary>
    Measured,

    /// <summary>
    /// The window has another shape during the first half of each wait. Afterwards everything must stand where it does in a window that
    /// was left alone.
    /// </summary>
    Resized,
}
