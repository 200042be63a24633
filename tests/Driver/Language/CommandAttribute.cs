namespace Driver;

/// <summary>Makes a static method a command of scripts. It takes the <see cref="Session"/>, then one parameter a value.</summary>
/// <param name="usage">
/// Words in lower case are written as they stand, those in capitals are values: "until scene NAME SECONDS". A last value that
/// ends in "..." takes the rest of the line. <see cref="Values"/> lists the types that parameters may have.
/// </param>
/// <param name="help">What the list of commands says of it.</param>
[AttributeUsage(AttributeTargets.Method)]
sealed class CommandAttribute(string usage, string help = "") : Attribute
{
    public string Usage => usage;

    public string Help => help;

    /// <summary>The command may also stand before a "start".</summary>
    public bool BeforeStart { get; init; }
}
