namespace Foundation;

/// <summary>A sign-in with Google has ended without a user.</summary>
/// <param name="status">Such as "NETWORK_ERROR".</param>
public sealed class GoogleSignInException(string status) : Exception(status)
{
    public const string Canceled = "CANCELED";

    public string Status => Message;
}
