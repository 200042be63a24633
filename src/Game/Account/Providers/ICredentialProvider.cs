using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>Asks one outside service for proof of who the player is.</summary>
public interface ICredentialProvider
{
    /// <summary>Such as "google".</summary>
    string Provider { get; }

    /// <exception cref="OperationCanceledException">The player has closed the service's sheet.</exception>
    /// <exception cref="InvalidOperationException">This build can't use the service.</exception>
    /// <exception cref="CredentialException">The service has failed.</exception>
    Task<SocialCredentialDto> GetCredentialAsync();
}
