using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>Gives an ID token that is issued for the game's web client.</summary>
public sealed class GoogleCredentialProvider : ICredentialProvider
{
    public const string WebClientIdKey = "google_web_client_id";

    public static bool IsConfigured => !string.IsNullOrWhiteSpace(WebClientId);

    public string Provider => "google";

    static string WebClientId => Config.Get(WebClientIdKey, "");

    public async Task<SocialCredentialDto> GetCredentialAsync()
    {
        if (!IsConfigured || OutsideServices.Google is not { } google)
            throw new InvalidOperationException("Google sign-in is not configured.");
        google.Configure(WebClientId);
        // Signs out first, or the account picker would never be shown.
        google.SignOut();
        string? idToken = await SignInAsync(google);
        if (string.IsNullOrWhiteSpace(idToken)) throw new CredentialException("Google sign-in returned no ID token.");
        return new SocialCredentialDto { Provider = Provider, IdToken = idToken };
    }

    /// <summary>A sign-in that is interrupted to ask for the password again looks cancelled, and gets a second try.</summary>
    static async Task<string?> SignInAsync(IGoogleSignIn google)
    {
        for (int attempt = 1; ; attempt++)
        {
            try { return await google.SignIn(); }
            catch (Exception exception)
            {
                string native = NativeLastError(google);
                bool wasInterrupted = native.Contains("reauth", StringComparison.OrdinalIgnoreCase);
                if (!wasInterrupted && IsCanceled(exception))
                    throw new OperationCanceledException("Google sign-in was canceled.", exception);
                if (!wasInterrupted || attempt > 1)
                {
                    throw new CredentialException(
                        $"Failed to sign in with Google (status: {StatusOf(exception)}; native: {native}).", exception);
                }

                Log.Warning($"[SocialLogin] Google sign-in interrupted ({native}); asking once more.");
            }
        }
    }

    static string NativeLastError(IGoogleSignIn google)
    {
        try { return google.GetLastError() ?? "none"; }
        catch (Exception exception) { return "unavailable: " + exception.Message; }
    }

    static string StatusOf(Exception exception) =>
        (exception as GoogleSignInException
            ?? (exception as AggregateException)?.Flatten().InnerExceptions.OfType<GoogleSignInException>()
            .FirstOrDefault())?.Status
        ?? exception.GetType().Name;

    static bool IsCanceled(Exception? exception) => exception switch
    {
        null => false,
        OperationCanceledException or GoogleSignInException { Status: GoogleSignInException.Canceled } => true,
        AggregateException several => several.InnerExceptions.Any(IsCanceled),
        _ => IsCanceled(exception.InnerException),
    };
}
