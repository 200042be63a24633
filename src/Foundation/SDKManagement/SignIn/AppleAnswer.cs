namespace Foundation;

/// <summary>The result of a sign-in with Apple: an error, or a credential.</summary>
/// <param name="IsAppleId">Not a credential of another kind, such as a stored password.</param>
public sealed record AppleAnswer(
    int? ErrorCode = null,
    string? ErrorDescription = null,
    bool IsAppleId = false,
    byte[]? IdentityToken = null,
    byte[]? AuthorizationCode = null)
{
    /// <summary>The error code of a sheet that the player has closed.</summary>
    public const int Canceled = 1001;
}
