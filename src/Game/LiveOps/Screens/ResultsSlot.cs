using Core.Economy;
using Core.UI;

namespace Core.LiveOps;

/// <summary>A feature's <see cref="ResultsPopup"/>, declared like a <see cref="FeatureScreen"/>.</summary>
/// <param name="featureKey">The pack that the popup comes with; null if it needs none.</param>
public sealed class ResultsSlot(string template, string? featureKey = null) : FeatureScreen(template, ScreenLayer.Results)
{
    /// <summary>Notifies the feature before the popup opens, with the showing's detail.</summary>
    public Action<string?>? ResultsOpened { get; init; }

    /// <summary>Notifies the feature before the caller's promise completes.</summary>
    public Action? ResultsClosed { get; init; }

    /// <summary>Boosters fly to the Play button even while a popup hides it.</summary>
    public bool AlwaysFliesToPlayButton { get; init; }

    /// <summary>
    /// If the popup can't be built, the rewards are claimed and the showing is closed at once. Otherwise nothing is called, and
    /// the rewards stay owed.
    /// </summary>
    public bool SettlesWithoutPopup { get; init; }

    /// <summary>The popup has something to announce even when there is nothing to hand over.</summary>
    public bool ShowsWithoutRewards { get; init; }

    /// <summary>A showing needn't wait for a download. Flows ask this before they run.</summary>
    public bool IsReady =>
        IsCurrent || (WantedTemplate != null && (featureKey == null || LiveOpsAssetService.IsReady(featureKey)));

    public void Show(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed, string? detail = null)
    {
        if (rewards.Count == 0 && !ShowsWithoutRewards)
        {
            Settle(new ResultsShowing(rewards, onClaim, onClosed));
            return;
        }

        var hub = UIController.Instance;
        var popup = Get<ResultsPopup>();
        if (hub == null || popup == null)
        {
            if (SettlesWithoutPopup) Settle(new ResultsShowing(rewards, onClaim, onClosed));
            return;
        }

        // An earlier showing is closed, and its feature notified, before this one opens.
        popup.CloseAtOnce();
        ResultsOpened?.Invoke(detail);
        popup.Show(new ResultsShowing(rewards, onClaim, Close)
        {
            Detail = detail,
            BoosterTarget = AlwaysFliesToPlayButton ? hub.PlayButton : hub.PlayButtonTarget,
            LivesTarget = hub.LivesTarget,
            BoosterFlyConfig = hub.BoosterFlyConfig,
            LivesFlyConfig = hub.LivesFlyConfig,
        });

        void Close()
        {
            try { ResultsClosed?.Invoke(); }
            finally { onClosed?.Invoke(); }
        }
    }

    /// <summary>Sets the counters back by coins that were paid already, for this showing to count them up.</summary>
    public void HoldCoins()
    {
        if (IsShown && Get<ResultsPopup>()!.Results is { } showing) showing.HeldCoins = RewardCoinCollector.HoldBack(showing.Rewards);
    }

    protected override void OnBuilt(SceneObject screen)
    {
        if (screen.Get<ResultsPopup>() != null)
        {
            base.OnBuilt(screen);
            return;
        }

        Log.Error($"[UIController] {WantedTemplate} instantiated '{screen.Name}' without a {nameof(ResultsPopup)} on its root.");
        Discard();
    }

    static void Settle(ResultsShowing results)
    {
        results.Claim();
        results.Closed();
    }
}
