namespace Core.LiveOps.DorvoChoiceOffer;

/// <summary>An offer that follows the use of a booster. It isn't made yet.</summary>
public sealed class DorvoChoiceOfferService : Service<DorvoChoiceOfferService>
{
    public void OnLevelStarted(int level) { }

    public void OnLevelEnded() { }

    public void OnBoosterUsed() { }
}
