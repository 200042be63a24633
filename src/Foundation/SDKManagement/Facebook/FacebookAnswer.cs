namespace Foundation;

/// <summary>The result of a Facebook login: one of the tokens, or neither.</summary>
/// <param name="AuthenticationToken">Instead of an access token when the player doesn't want to be tracked.</param>
public sealed record FacebookAnswer(
    bool IsCancelled = false,
    string? Error = null,
    string? AccessToken = null,
    string? UserId = null,
    string? AuthenticationToken = null);
