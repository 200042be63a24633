namespace Driver;

/// <summary>A display variant in which an unchanged script can be played.</summary>
enum Look
{
    AsWritten,

    /// <summary>Each shot is taken in a wide window.</summary>
    Wide,

    /// <summary>The game runs in Turkish, and the script's expectations of English texts are ignored.</summary>
    Turkish,
}
