namespace Driver;

/// <summary>What a button looks like it does.</summary>
enum ChoiceKind
{
    /// <summary>The green one.</summary>
    Main,

    Close,
    Coins,
    Video,
    Money,
    Setting,
    Other,
}
