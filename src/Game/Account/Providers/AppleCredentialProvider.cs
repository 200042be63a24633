using System.Text;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>The service gets the hash of a nonce, and the server the nonce itself.</summary>
public sealed class AppleCredentialProvider : ICredentialProvider
{
    const int NonceLength = 32;

    public string Provider => "apple";

    public async Task<SocialCredentialDto> GetCredentialAsync()
    {
        string rawNonce = SDKUtility.GenerateRawNonce(NonceLength);
        AppleAnswer answer;
        try
        {
            var apple = OutsideServices.Apple ?? throw new PlatformNotSupportedException();
            answer = await apple.LogIn(
                AppleScopes.FullName | AppleScopes.Email, SDKUtility.Sha256(rawNonce), SDKUtility.GenerateRawNonce(NonceLength));
        }
        catch (Exception exception)
        {
            throw new CredentialException("Failed to login with Apple ID.", exception);
        }

        return answer switch
        {
            { ErrorCode: AppleAnswer.Canceled } => throw new OperationCanceledException("Apple sign-in was canceled."),
            { ErrorCode: not null } => throw new CredentialException("Apple login failed: " + answer.ErrorDescription),
            { IsAppleId: false } => throw new CredentialException("Apple credential is missing or has an unexpected type."),
            { IdentityToken: null or [] } => throw new CredentialException("Apple identity token is empty."),
            { AuthorizationCode: null or [] } => throw new CredentialException("Apple authorization code is empty."),
            _ => new SocialCredentialDto
            {
                Provider = Provider,
                IdToken = Encoding.UTF8.GetString(answer.IdentityToken),
                AuthorizationCode = Encoding.UTF8.GetString(answer.AuthorizationCode),
                RawNonce = rawNonce,
            },
        };
    }
}
