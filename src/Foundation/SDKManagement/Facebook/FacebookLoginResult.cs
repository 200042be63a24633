namespace Foundation;

/// <summary>
/// The outcome of a login. With a limited login the server gets the authentication token and the raw nonce, else the access
/// token.
/// </summary>
public readonly record struct FacebookLoginResult
{
    public bool LimitedLogin { get; init; }

    public string? RawNonce { get; init; }

    public string? HashedNonce { get; init; }

    public bool Cancelled { get; init; }

    public bool Success { get; init; }

    public Exception? Exception { get; init; }

    public string? AuthenticationToken { get; init; }

    public string? AccessToken { get; init; }

    public string? UserId { get; init; }
}
