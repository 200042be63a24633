namespace DorvoBrumo.Social;

/// <summary>Receives the result of the sign-in or sign-out that it requested.</summary>
public interface ILoginCallbackHandler
{
    void OnLoginSuccess(SocialCredentialType type);

    void OnLoginFailed(SocialCredentialType type, Exception exception);

    void OnLogoutSuccess(SocialCredentialType type);

    void OnLogoutFailed(SocialCredentialType type, Exception exception);
}
