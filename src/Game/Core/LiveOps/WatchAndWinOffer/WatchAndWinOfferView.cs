namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>One opening of the screen or the results; its id ties their reports together.</summary>
public sealed record WatchAndWinOfferView(string ViewType, string OpenMethod, WatchAndWinOfferState Day)
{
    public string ViewId { get; } = Guid.NewGuid().ToString("N");
}
