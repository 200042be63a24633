namespace Foundation;

/// <summary>Signing in with Google, as far as the game uses it. Main thread only.</summary>
public interface IGoogleSignIn
{
    /// <summary>Asks for the profile and an ID token that is issued for this client, and for no game services.</summary>
    void Configure(string webClientId);

    /// <summary>Shows the sheet, and gives the ID token.</summary>
    /// <exception cref="GoogleSignInException">Also when the player closes the sheet.</exception>
    Task<string?> SignIn();

    void SignOut();

    /// <summary>What the system has said about the last failure, if anything.</summary>
    string? GetLastError();
}
