using Core.Economy;
using Core.LiveOps;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using DorvoBrumo.IAP;

namespace Core.News;

/// <summary>Shows the gifts that wait, one popup each, until one can't be claimed.</summary>
public sealed class NewsRewardSequence : BlockSequence, IMenuLoopUncounted
{
    const float LeadSeconds = 0.2f, PauseSeconds = 1.5f;

    public override string Name => nameof(NewsRewardSequence);

    public override IReadOnlyList<ScreenSlot> Opens => [Popup];

    static NewsFeedService News => NewsFeedService.Instance;

    static ResultsSlot Popup => UIController.Instance!.NewsRewards;

    public override bool WillExecuteBlockAction() => true;

    public override bool CanExecuteSequence() =>
        UIController.Instance != null && News.HasPending && News.CanClaim && !Popup.IsShown;

    public override async Promise ExecuteSequenceAsync()
    {
        while (CanExecuteSequence())
        {
            await Promise.Wait(LeadSeconds);
            if (!CanExecuteSequence()) return;
            var item = News.Pending[0];
            if (!await ShowAsync(item) && IsPending(item)) return;
            if (!News.HasPending) return;
            await Promise.Wait(PauseSeconds);
        }
    }

    static bool IsPending(NewsRewardItem item) => News.Pending.Any(each => each.Id == item.Id);

    /// <returns>False if nothing was paid, also because the server has withdrawn the gift meanwhile.</returns>
    static async Promise<bool> ShowAsync(NewsRewardItem item)
    {
        using var unblocked = UIInputBlocker.Instance.SaveAndReset();
        bool isClaimed = false;
        var shown = item.Display.FindAll(
            static reward => reward.Type != GameResourceType.TimedNoAds || !IAPService.Instance.RemoveAdsOwned);
        Popup.Show(shown, Claim, onClosed: null, item.Message);
        while (UIController.Instance != null && Popup.IsShown) await Promise.YieldBeforeLateUpdate();
        return isClaimed;

        // Rewards that weren't paid must not be shown flying to the counters.
        void Claim()
        {
            try { isClaimed = News.Claim(item); }
            finally { if (!isClaimed) Popup.Close(); }
            if (!isClaimed && !IsPending(item)) UIController.Instance!.ShowWarningText(Loc.Get("news.withdrawn"));
        }
    }
}

/// <summary>A gift from the server that waits to be claimed.</summary>
/// <param name="Grants">What the claim pays.</param>
/// <param name="AnnouncesNoAds">The server has removed the ads itself; the game only shows it.</param>
public sealed record NewsRewardItem(
    string Id, string Message, long CreatedAtEpochSeconds, long ExpiresAtEpochSeconds, List<Reward> Grants, bool AnnouncesNoAds)
{
    public List<Reward> Display => AnnouncesNoAds ? [.. Grants, new(GameResourceType.NoAds, 1)] : Grants;

    /// <summary>The id of the mailing: the part before the colon. The rest identifies the recipient.</summary>
    public string SendId => Id.IndexOf(':') is > 0 and var colon ? Id[..colon] : Id;
}
