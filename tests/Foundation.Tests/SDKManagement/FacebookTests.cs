/*
 * Runs a login through FacebookWrapper against this class, which records the calls and returns a
 * prepared answer. Each case sets the platform, the answer and the expected result.
 */
namespace Foundation.Tests;

/// <summary>The test class is the fake Facebook SDK.</summary>
public sealed class FacebookTests : AnalyticsTest, IFacebook
{
    readonly List<string> m_calls = [];
    FacebookAnswer m_answer = new();

    /// <summary>
    /// Starts as true, so that the wrapper has a session to end before it logs in.
    /// </summary>
    public bool IsLoggedIn { get; private set; } = true;

    /// <summary>
    /// In the third case the phone is an iPhone but the answer holds both tokens: the access token
    /// wins, the login is not a limited one and the other token is left out.
    /// </summary>
    public static TheoryData<bool, FacebookAnswer, FacebookLoginResult> Logins => new()
    {
        { false, new(AccessToken: "a", UserId: "me"), new() { Success = true, AccessToken = "a", UserId = "me" } },
        { true, new(AuthenticationToken: "t"), new() { Success = true, LimitedLogin = true, AuthenticationToken = "t" } },
        { true, new(AccessToken: "a", AuthenticationToken: "t"), new() { Success = true, AccessToken = "a" } },
        { false, new(IsCancelled: true), new() { Cancelled = true } },
    };

    [Theory]
    [MemberData(nameof(Logins))]
    public void A_login_begins_signed_out_and_brings_the_token_that_the_phone_allows(
        bool isIOS, FacebookAnswer answer, FacebookLoginResult expected)
    {
        Engine.Loop.MainThread.Claim();
        (ApplicationUtility.IsIOS, OutsideServices.Facebook, m_answer) = (isIOS, this, answer);
        var results = new List<FacebookLoginResult>();
        new FacebookWrapper().LoginAsync().ContinueWith(results.Add);
        RunFrames(30);

        Assert.Equal(["log out", $"log in, limited: {isIOS}"], m_calls);
        var result = Assert.Single(results);
        Assert.Equal(SDKUtility.Sha256(result.RawNonce!), result.HashedNonce);
        // The nonces are checked against each other above and then blanked, because the expected
        // results hold none and the comparison covers all values.
        Assert.Equal(expected, result with { RawNonce = null, HashedNonce = null });
    }

    Task IFacebook.Start(Action<bool> onGameShown) => Task.CompletedTask;

    void IFacebook.ActivateApp() { }

    void IFacebook.SetTracking(bool isPermitted) { }

    Task IFacebook.RefreshAccessToken() => Task.CompletedTask;

    Task<FacebookAnswer> IFacebook.LogIn(IReadOnlyList<string> permissions, bool isLimited, string hashedNonce)
    {
        m_calls.Add($"log in, limited: {isLimited}");
        return Task.FromResult(m_answer);
    }

    void IFacebook.LogOut()
    {
        IsLoggedIn = false;
        m_calls.Add("log out");
    }
}
