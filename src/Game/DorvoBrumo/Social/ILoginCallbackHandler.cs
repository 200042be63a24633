namespace DorvoBrumo.Social;

/// <summary>Hears how the sign-in or sign-out that it has asked for ended.</summary>
public interface ILoginCallbackHandler
{
    void OnLoginSuccess(SocialCredentialType type);

    void OnLoginFailed(SocialCredentialType type, Exception exception);

    void OnLogoutSuccess(SocialCredentialType type);

    void OnLogoutFailed(SocialCredentialType type, Exception exception);
}
