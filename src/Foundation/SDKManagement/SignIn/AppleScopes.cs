namespace Foundation;

/// <summary>What a sign-in with Apple asks to know of the player.</summary>
[Flags]
public enum AppleScopes
{
    FullName = 1,
    Email = 2,
}
