namespace Foundation;

/// <summary>The player's data that a sign-in with Apple requests.</summary>
[Flags]
public enum AppleScopes
{
    FullName = 1,
    Email = 2,
}
