using Core.Economy;

namespace Core.News;

/// <summary>A gift from the server that waits to be claimed.</summary>
/// <param name="Grants">What the claim pays.</param>
/// <param name="AnnouncesNoAds">The server has removed the ads itself; the game only shows it.</param>
public sealed record NewsRewardItem(
    string Id, string Message, long CreatedAtEpochSeconds, long ExpiresAtEpochSeconds, List<Reward> Grants, bool AnnouncesNoAds)
{
    public List<Reward> Display => AnnouncesNoAds ? [.. Grants, new(Shop.Data.GameResourceType.NoAds, 1)] : Grants;

    /// <summary>The id of the mailing: the part before the colon. The rest identifies the recipient.</summary>
    public string SendId => Id.IndexOf(':') is > 0 and var colon ? Id[..colon] : Id;
}
