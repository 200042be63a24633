using DorvoBrumo.Social;

namespace Game.Tests.Accounts;

public sealed class AppleCredentialTests : GameTest, IAppleSignIn
{
    AppleAnswer m_answer = new(IsAppleId: true, IdentityToken: [.. "id"u8], AuthorizationCode: [.. "code"u8]);
    string m_hashedNonce = "";

    public AppleCredentialTests() => OutsideServices.Apple = this;

    [Fact]
    public async Task The_service_gets_the_hash_of_the_nonce_that_the_server_gets()
    {
        var credential = await new AppleCredentialProvider().GetCredentialAsync();

        Assert.Equal(("id", "code"), (credential.IdToken, credential.AuthorizationCode));
        Assert.Equal(m_hashedNonce, SDKUtility.Sha256(credential.RawNonce!));
    }

    [Theory]
    [InlineData(AppleAnswer.Canceled, typeof(OperationCanceledException))]
    [InlineData(1000, typeof(CredentialException))]
    [InlineData(null, typeof(CredentialException))]
    public async Task A_closed_sheet_is_told_from_a_failure(int? errorCode, Type expected)
    {
        m_answer = new AppleAnswer(errorCode, IsAppleId: true);

        await Assert.ThrowsAsync(expected, new AppleCredentialProvider().GetCredentialAsync);
    }

    Task<AppleAnswer> IAppleSignIn.LogIn(AppleScopes scopes, string hashedNonce, string state)
    {
        m_hashedNonce = hashedNonce;
        return Task.FromResult(m_answer);
    }
}
