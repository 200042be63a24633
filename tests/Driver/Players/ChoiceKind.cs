namespace Driver;

/// <summary>What a button does, judged by its appearance.</summary>
enum ChoiceKind
{
    /// <summary>The green button.</summary>
    Main,

    Close,
    Coins,
    Video,
    Money,
    Setting,
    Other,
}
