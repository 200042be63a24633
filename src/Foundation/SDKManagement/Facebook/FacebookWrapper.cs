using Engine.Loop;
using Foundation.WorkScheduling;

namespace Foundation;

/// <summary>Starts Facebook, and logs the player in there. A login never throws: its result says what went wrong.</summary>
public sealed class FacebookWrapper
{
    const int NonceLength = 32;
    const float LogOutSeconds = 0.25f;

    static readonly string[] s_permissions = ["email", "public_profile", "user_friends"];

    /// <summary>On iOS, where tracking needs the player's permission, use the limited login, which doesn't track.</summary>
    public static bool LimitedLoginOnIOS { get; set; } = true;

    public void Initialize()
    {
        if (OutsideServices.Facebook is not { } facebook) return;
        SdkWork.Enqueue("FB.Init", RetryPolicy.Default, async () =>
        {
            await facebook.Start(static isShown => Time.Scale = isShown ? 1 : 0);
            Config.AddListener<bool>("app_tracking_permission", (_, isPermitted) => facebook.SetTracking(isPermitted));
            facebook.ActivateApp();
            if (facebook.IsLoggedIn) RefreshSession(facebook).Forget();
            return WorkStatus.Success;
        });
    }

    public async Promise<FacebookLoginResult> LoginAsync()
    {
        string nonce = SDKUtility.GenerateRawNonce(NonceLength);
        var result = new FacebookLoginResult
        {
            LimitedLogin = ApplicationUtility.IsIOS && LimitedLoginOnIOS || !SDKManager.AppTrackingAuthorized,
            RawNonce = nonce,
            HashedNonce = SDKUtility.Sha256(nonce),
        };
        if (OutsideServices.Facebook is not { } facebook)
        {
            await Promise.NextFrame();
            return result with { Exception = new PlatformNotSupportedException("Facebook can't be reached from this machine.") };
        }

        try
        {
            await LogOut(facebook);
            return Read(await facebook.LogIn(s_permissions, result.LimitedLogin, result.HashedNonce), result);
        }
        catch (Exception exception)
        {
            Log.Error("[FacebookWrapper] Failed to login with Facebook: " + exception.GetBaseException().Message);
            return result with { Exception = exception.GetBaseException() };
        }
    }

    FacebookLoginResult Read(FacebookAnswer answer, FacebookLoginResult result)
    {
        if (answer.IsCancelled)
        {
            string? error = string.IsNullOrEmpty(answer.Error) ? null : "Facebook login cancelled with error: " + answer.Error;
            return result with { Cancelled = true, Exception = error == null ? null : new InvalidOperationException(error) };
        }

        if (!string.IsNullOrEmpty(answer.Error)) return Fail(answer.Error);
        if (!string.IsNullOrWhiteSpace(answer.AccessToken))
            return result with { Success = true, LimitedLogin = false, AccessToken = answer.AccessToken, UserId = answer.UserId };
        if (!string.IsNullOrWhiteSpace(answer.AuthenticationToken))
            return result with { Success = true, LimitedLogin = true, AuthenticationToken = answer.AuthenticationToken };
        return Fail("Facebook login returned no token.");

        FacebookLoginResult Fail(string error)
        {
            Log.Error("[FacebookWrapper] Facebook login failed: " + error);
            return result with { Exception = new InvalidOperationException(error) };
        }
    }

    /// <summary>Facebook needs a moment before the next login.</summary>
    static async Promise LogOut(IFacebook facebook)
    {
        if (!facebook.IsLoggedIn) return;
        facebook.LogOut();
        await Promise.Wait(LogOutSeconds);
    }

    async Promise RefreshSession(IFacebook facebook)
    {
        try { await facebook.RefreshAccessToken(); }
        catch (Exception exception)
        {
            Log.Error("[FacebookWrapper] Facebook: Failed to refresh access token. " + exception.GetBaseException().Message);
        }
    }
}

/// <summary>The result of a Facebook login: one of the tokens, or neither.</summary>
/// <param name="AuthenticationToken">Instead of an access token when the player doesn't want to be tracked.</param>
public sealed record FacebookAnswer(
    bool IsCancelled = false,
    string? Error = null,
    string? AccessToken = null,
    string? UserId = null,
    string? AuthenticationToken = null);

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
