using Core.LiveOps;
using Core.Shop.Data;
using Core.UI;
using DorvoBrumo.IAP;

namespace Core.News;

/// <summary>Shows the gifts that wait, one popup each, until one isn't claimed.</summary>
public sealed class NewsRewardSequence : BlockSequence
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
            if (!CanExecuteSequence() || !await ShowAsync(News.Pending[0]) || !News.HasPending) return;
            await Promise.Wait(PauseSeconds);
        }
    }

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
            finally { if (!isClaimed) Popup.Hide(); }
        }
    }
}
