using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>A limited login gives an authentication token with its nonce, a classic one an access token.</summary>
public sealed class FacebookCredentialProvider : ICredentialProvider
{
    public string Provider => "facebook";

    public async Task<SocialCredentialDto> GetCredentialAsync()
    {
        var login = await SDKManager.Instance.Facebook.LoginAsync();
        if (login.Cancelled) throw new OperationCanceledException("Facebook login was canceled.");
        if (!login.Success) throw new CredentialException("Failed to sign in with Facebook.", login.Exception);
        if (!login.LimitedLogin)
        {
            if (string.IsNullOrWhiteSpace(login.AccessToken))
                throw new CredentialException("Facebook login returned no access token.");
            return new SocialCredentialDto { Provider = Provider, AccessToken = login.AccessToken, ProviderUserId = login.UserId };
        }

        if (string.IsNullOrWhiteSpace(login.AuthenticationToken) || string.IsNullOrWhiteSpace(login.RawNonce))
            throw new CredentialException("Facebook limited login returned no authentication token.");
        if (ApplicationEnvironment.GetEnvironment() == BackendEnvironment.Development)
            Log.Message("[SocialLogin] Facebook limited login: sending the authentication token.");
        return new SocialCredentialDto { Provider = Provider, IdToken = login.AuthenticationToken, RawNonce = login.RawNonce };
    }
}
