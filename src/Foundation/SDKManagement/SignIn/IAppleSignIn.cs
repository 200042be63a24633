namespace Foundation;

/// <summary>Signing in with Apple, as far as the game uses it.</summary>
public interface IAppleSignIn
{
    /// <param name="hashedNonce">Comes back within the identity token.</param>
    /// <param name="state">Ties the answer to this request.</param>
    Task<AppleAnswer> LogIn(AppleScopes scopes, string hashedNonce, string state);
}
