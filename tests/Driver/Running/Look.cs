namespace Driver;

/// <summary>Another way to show all screens of a script, without a change to the script.</summary>
enum Look
{
    AsWritten,

    /// <summary>Each shot is taken in a wide window.</summary>
    Wide,

    /// <summary>The game speaks Turkish, and what the script expects of English texts isn't held against it.</summary>
    Turkish,
}
