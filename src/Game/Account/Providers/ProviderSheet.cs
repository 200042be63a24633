using ZarederIdeve.Contracts.Communication.HubDtos;
using static DorvoBrumo.Social.SignInLog;
using static DorvoBrumo.Social.SignInScreens;

namespace DorvoBrumo.Social;

/// <summary>Lets the player sign in at a provider, whose credential the server then takes.</summary>
sealed class ProviderSheet(SignInScreens screens)
{
    readonly AppleCredentialProvider m_apple = new();
    readonly GoogleCredentialProvider m_google = new();
    readonly FacebookCredentialProvider m_facebook = new();

    /// <summary>Null if the player has closed the provider's sheet, which ends the sign-in.</summary>
    public async Task<SocialCredentialDto?> AskAsync(
        SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler)
    {
        var watch = FlowWatch.Start();
        SocialCredentialDto credential;
        try
        {
            try { credential = await GetCredentialProvider(type).GetCredentialAsync(); }
            finally { attempt.SheetMs = watch.ElapsedMs; }
        }
        catch (Exception exception) when (Unwrap(exception) is OperationCanceledException closed)
        {
            LogInfo($"{type} sign-in: the player closed the provider sheet ({closed.Message}).");
            handler?.OnLoginFailed(type, closed);
            attempt.Cancel("provider_sheet");
            screens.ShowCancelled(type);
            return null;
        }
        catch (Exception exception)
        {
            var failure = Unwrap(exception);
            Warn($"{type} sign-in: the provider gave no credential ({failure.GetType().Name}: {failure.Message}).");
            Log.Exception(failure);
            throw failure is InvalidOperationException
                ? new LoginFailedException("provider_sdk_unavailable", ProviderSignInFailedKey)
                : new LoginFailedException("provider_error", ProviderSignInFailedKey, failure.GetType().Name);
        }

        if (type == SocialCredentialType.Facebook) attempt.LoginMode = Has(credential.IdToken) ? "limited" : "classic";
        LogInfo($"{type} credential received: id_token={Has(credential.IdToken)} access_token={Has(credential.AccessToken)} "
            + $"authorization_code={Has(credential.AuthorizationCode)} raw_nonce={Has(credential.RawNonce)} "
            + $"provider_user_id={Has(credential.ProviderUserId)}.");
        return credential;

        static bool Has(string? value) => !string.IsNullOrEmpty(value);
    }

    ICredentialProvider GetCredentialProvider(SocialCredentialType type) => type switch
    {
        SocialCredentialType.Apple => m_apple,
        SocialCredentialType.Google => m_google,
        SocialCredentialType.Facebook => m_facebook,
        _ => throw new ArgumentOutOfRangeException(nameof(type)),
    };
}
