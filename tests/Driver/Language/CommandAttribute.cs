namespace Driver;

/// <summary>
/// Makes a static method a command of scripts. It takes the <see cref="Session"/>, then one parameter for each value.
/// </summary>
/// <param name="usage">
/// Lower-case words are literals, upper-case words are values: "until scene NAME SECONDS". A last value that ends in "..." takes
/// the rest of the line. <see cref="Values"/> lists the types that parameters may have.
/// </param>
/// <param name="help">Its description in the list of commands.</param>
[AttributeUsage(AttributeTargets.Method)]
sealed class CommandAttribute(string usage, string help = "") : Attribute
{
    public string Usage => usage;

    public string Help => help;

    /// <summary>The command may also be used before a "start".</summary>
    public bool BeforeStart { get; init; }
}
