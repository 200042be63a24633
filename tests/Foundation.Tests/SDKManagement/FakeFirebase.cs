/*
 * Plays Firebase and its three services in one object, so that a test can raise their events and
 * read back what was set. Tasks are returned already completed and events are raised inside the
 * call, so any delay a test sees comes from the code under test.
 */
namespace Foundation.Tests;

/// <summary>A fake Firebase whose calls complete at once.</summary>
sealed class FakeFirebase : IFirebase, IFirebaseAnalytics, IFirebaseAuth, IFirebaseMessaging
{
    public event Action? StateChanged;

    public event Action? IdTokenChanged;

    public event Action<string>? TokenReceived;

    public event Action<FirebaseMessage>? MessageReceived;

    public IFirebaseAnalytics Analytics => this;

    public IFirebaseAuth Auth => this;

    public IFirebaseMessaging Messaging => this;

    public int DependencyChecks { get; private set; }

    /// <summary>How many times the dependency check fails.</summary>
    public int MissingFor { get; set; }

    public FirebaseUser? CurrentUser { get; private set; }

    public string? Token { get; set; } = "token";

    public FirebaseConsent? Consent { get; private set; }

    /// <summary>
    /// The counter is raised before the comparison: with MissingFor = 2 the first two checks fail
    /// and the third, 3 &gt; 2, succeeds.
    /// </summary>
    public Task<bool> CheckAndFixDependencies() => Task.FromResult(++DependencyChecks > MissingFor);

    public Task<string> GetInstallationId() => Task.FromResult("installation");

    public void SignIn(FirebaseUser? user)
    {
        // Set before the event, so that handlers reading CurrentUser see the new user, or null
        // after signing out.
        CurrentUser = user;
        StateChanged?.Invoke();
    }

    public Task SignInAnonymously()
    {
        // The current time marks the account as new, unlike the 0 that tests pass for an old one.
        SignIn(new FirebaseUser("anonymous", Engine.Loop.Time.UtcNow.ToUnixTimeMilliseconds()));
        return Task.CompletedTask;
    }

    public Task<string?> GetIdToken(FirebaseUser user, bool forceRefresh) =>
        Task.FromResult(Token == null ? null : $"{Token} of {user.UserId}");

    public void SignOut() => SignIn(null);

    public Task RequestPermission()
    {
        // Each request raises both events again, which lets a test count how often a handler was
        // attached.
        TokenReceived?.Invoke("push-secret");
        MessageReceived?.Invoke(new FirebaseMessage(new Dictionary<string, string> { ["text"] = "message-secret" }));
        return Task.CompletedTask;
    }

    public void SetConsent(FirebaseConsent consent) => Consent = consent;

    public void SetCollectionEnabled(bool isEnabled) { }

    public void SetSessionTimeout(TimeSpan timeout) { }

    public void SetUserId(string userId) { }

    public void LogEvent(string name, IReadOnlyList<KeyValuePair<string, string>> parameters) { }

    public void RefreshToken() => IdTokenChanged?.Invoke();
}
