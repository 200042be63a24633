namespace DorvoBrumo.Social;

/// <summary>Signing in with a provider, to play one account on several devices.</summary>
public sealed class SocialLoginService : Service<SocialLoginService>
{
    public IReadOnlyList<SocialCredentialType> AvailableProviders => [];

    public bool IsLinkedTo(SocialCredentialType type) => false;

    public bool IsSignedInWith(SocialCredentialType type) => false;

    public Promise LoginAsync(SocialCredentialType type) => default;

    public Promise LogoutAsync(SocialCredentialType type) => default;

    /// <summary>Whether the server has retired this device's identity.</summary>
    public Promise<bool> ResetIdentityAsync(bool deleteAccount) => Task.FromResult(false).ToPromise();
}
