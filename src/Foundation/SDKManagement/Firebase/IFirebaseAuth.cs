namespace Foundation;

/// <summary>Keeps the device signed in.</summary>
public interface IFirebaseAuth
{
    /// <summary>Raised once when it is known who is signed in, then at each change.</summary>
    event Action? StateChanged;

    event Action? IdTokenChanged;

    FirebaseUser? CurrentUser { get; }

    Task SignInAnonymously();

    /// <param name="forceRefresh">Also when the present token is still good.</param>
    Task<string?> GetIdToken(FirebaseUser user, bool forceRefresh);

    void SignOut();
}
