/*
 * Forwards calls made on the UIController to the offer screens, results popups and menu button
 * slots it holds, and keeps no state of its own. An offer's screen goes through one pair of
 * methods, which fetch or show it. Its rewards go through a second set, which asks whether the
 * popup is ready or shown, fetches it, and shows it with two callbacks. Where an offer has a menu
 * button, attaching it also hands over that offer's flows. Two members do more than pass values
 * on: one readiness test also depends on a skin, and the news method reorders its arguments.
 */
using Core.Analytics;
using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.DorvoChoiceOffer;
using Core.LiveOps.DynamicDorvoChoiceOffer;
using Core.LiveOps.OnePlusOneOffer;
using Core.LiveOps.ProgressOffer;
using Core.LiveOps.StepOffer;
using Core.LiveOps.WatchAndWinOffer;

namespace Core;

/// <summary>Methods like the <see cref="EventShortcuts"/> for each offer, the shop and what else hands rewards over.</summary>
public static class OfferShortcuts
{
    /// <summary>
    /// Callers write these members as if they were the controller's own. They are static
    /// underneath, so a null controller is only noticed when the body reads its first property, and
    /// throws there.
    /// </summary>
    extension(UIController hub)
    {
        // Diving Ladder

        public SceneObject? EnsureStepOfferUI() => hub.StepOfferUI.Ensure();
        // False takes the same path as true, so a caller has to give an open cause even when it
        // hides the screen.
        public void ShowStepOfferUI(bool show, OpenCause openCause) => hub.StepOfferUI.Show(show, openCause);

        // Read from the popup at each access and not remembered, so code that waits for readiness
        // must ask again.
        public bool IsStepOfferResultsReady => hub.StepOfferResults.IsReady;
        public bool IsStepOfferResultsShown => hub.StepOfferResults.IsShown;
        // The result may be null, so check it before touching the popup.
        public ResultsPopup? EnsureStepOfferResults() => hub.StepOfferResults.Get<ResultsPopup>();

        // Nothing is granted here: the same list object and both callbacks go on to the popup.
        // Either callback may be null.
        public void ShowStepOfferResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.StepOfferResults.Show(rewards, onClaim, onClosed);

        public StepOfferMenuButton? StepOfferMenuButton => hub.MenuButtons.StepOffer.Button;

        // Both flows are looked up before Attach runs, and so also when the button is null. The
        // button and its flows must go over in one call, since this is where this class ties them
        // together.
        public void AttachStepOfferMenuButton(StepOfferMenuButton? button) => hub.MenuButtons.StepOffer.Attach(
            button, hub.FlowOf<StepOfferAutoShowAtStartSequence>(), hub.FlowOf<StepOfferAutoClaimSequence>());

        // Deckchair Cinema

        public SceneObject? EnsureWatchAndWinOfferUI() => hub.WatchAndWinOfferUI.Ensure();
        public void ShowWatchAndWinOfferUI(bool show, OpenCause openCause) => hub.WatchAndWinOfferUI.Show(show, openCause);

        public bool IsWatchAndWinOfferResultsReady => hub.WatchAndWinOfferResults.IsReady;
        public bool IsWatchAndWinOfferResultsShown => hub.WatchAndWinOfferResults.IsShown;
        public ResultsPopup? EnsureWatchAndWinOfferResults() => hub.WatchAndWinOfferResults.Get<ResultsPopup>();

        public void ShowWatchAndWinOfferResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.WatchAndWinOfferResults.Show(rewards, onClaim, onClosed);

        public WatchAndWinOfferMenuButton? WatchAndWinOfferMenuButton => hub.MenuButtons.WatchAndWinOffer.Button;

        // This offer brings only the flow that shows it at the start; there is no claiming flow to
        // hand over as with the step offer.
        public void AttachWatchAndWinOfferMenuButton(WatchAndWinOfferMenuButton? button) =>
            hub.MenuButtons.WatchAndWinOffer.Attach(button, hub.FlowOf<WatchAndWinOfferAutoShowAtStartSequence>());

        // Coconut Savings

        public SceneObject? EnsureProgressOfferUI() => hub.ProgressOfferUI.Ensure();
        public void ShowProgressOfferUI(bool show, OpenCause openCause) => hub.ProgressOfferUI.Show(show, openCause);

        public bool IsProgressOfferResultsReady => hub.ProgressOfferResults.IsReady;
        public bool IsProgressOfferResultsShown => hub.ProgressOfferResults.IsShown;
        public ResultsPopup? EnsureProgressOfferResults() => hub.ProgressOfferResults.Get<ResultsPopup>();

        public void ShowProgressOfferResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.ProgressOfferResults.Show(rewards, onClaim, onClosed);

        public ProgressOfferMenuButton? ProgressOfferMenuButton => hub.MenuButtons.ProgressOffer.Button;

        // Takes three flows, with pending claims ahead of the two that show the offer. Keep that
        // order when you add one, because Attach receives them by position.
        public void AttachProgressOfferMenuButton(ProgressOfferMenuButton? button) => hub.MenuButtons.ProgressOffer.Attach(
            button, hub.FlowOf<PendingClaimsSequence>(), hub.FlowOf<ProgressOfferAutoShowAtStartSequence>(),
            hub.FlowOf<DailyReshowSequence>());

        // Beachcomber's Kit

        public SceneObject? EnsureWelcomeOfferUI() => hub.WelcomeOfferUI.Ensure();
        public void ShowWelcomeOfferUI(bool show, OpenCause openCause) => hub.WelcomeOfferUI.Show(show, openCause);

        public bool IsWelcomeOfferResultsReady => hub.WelcomeOfferResults.IsReady;
        public bool IsWelcomeOfferResultsShown => hub.WelcomeOfferResults.IsShown;
        public ResultsPopup? EnsureWelcomeOfferResults() => hub.WelcomeOfferResults.Get<ResultsPopup>();

        // The welcome offer's group ends here without a button property or an attach method, so
        // code that treats the offers alike can't count on a menu button for it.
        public void ShowWelcomeOfferResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.WelcomeOfferResults.Show(rewards, onClaim, onClosed);

        // Twin Buckets

        public SceneObject? EnsureOnePlusOneOfferUI() => hub.OnePlusOneOfferUI.Ensure();
        public void ShowOnePlusOneOfferUI(bool show, OpenCause openCause) => hub.OnePlusOneOfferUI.Show(show, openCause);

        public bool IsOnePlusOneOfferResultsReady => hub.OnePlusOneOfferResults.IsReady;
        public bool IsOnePlusOneOfferResultsShown => hub.OnePlusOneOfferResults.IsShown;
        public ResultsPopup? EnsureOnePlusOneOfferResults() => hub.OnePlusOneOfferResults.Get<ResultsPopup>();

        public void ShowOnePlusOneOfferResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.OnePlusOneOfferResults.Show(rewards, onClaim, onClosed);

        public OnePlusOneOfferMenuButton? OnePlusOneOfferMenuButton => hub.MenuButtons.OnePlusOneOffer.Button;

        // Besides the flow that shows the offer at the start, this one hands over a resolving
        // flow, so both depend on this call to reach the button's slot.
        public void AttachOnePlusOneOfferMenuButton(OnePlusOneOfferMenuButton? button) => hub.MenuButtons.OnePlusOneOffer.Attach(
            button, hub.FlowOf<OnePlusOneOfferAutoShowAtStartSequence>(), hub.FlowOf<OnePlusOneOfferResolveSequence>());

        // Three Stalls

        public SceneObject? EnsureDorvoChoiceOfferUI() => hub.DorvoChoiceOfferUI.Ensure();
        public void ShowDorvoChoiceOfferUI(bool show, OpenCause openCause) => hub.DorvoChoiceOfferUI.Show(show, openCause);

        public bool IsDorvoChoiceOfferResultsReady => hub.DorvoChoiceOfferResults.IsReady;
        public bool IsDorvoChoiceOfferResultsShown => hub.DorvoChoiceOfferResults.IsShown;
        public ResultsPopup? EnsureDorvoChoiceOfferResults() => hub.DorvoChoiceOfferResults.Get<ResultsPopup>();

        public void ShowDorvoChoiceOfferResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.DorvoChoiceOfferResults.Show(rewards, onClaim, onClosed);

        public DorvoChoiceOfferMenuButton? DorvoChoiceOfferMenuButton => hub.MenuButtons.DorvoChoiceOffer.Button;

        public void AttachDorvoChoiceOfferMenuButton(DorvoChoiceOfferMenuButton? button) =>
            hub.MenuButtons.DorvoChoiceOffer.Attach(button, hub.FlowOf<DorvoChoiceOfferAutoShowSequence>());

        // Ice Cream Cart

        /// <inheritdoc cref="FeatureScreen.IsCurrent"/>
        public bool IsDynamicDorvoChoiceOfferUICurrent => hub.DynamicDorvoChoiceOfferUI.IsCurrent;

        public SceneObject? EnsureDynamicDorvoChoiceOfferUI() => hub.DynamicDorvoChoiceOfferUI.Ensure();

        public void ShowDynamicDorvoChoiceOfferUI(bool show, OpenCause openCause) =>
            hub.DynamicDorvoChoiceOfferUI.Show(show, openCause);

        // A popup that is already current counts as ready, whatever its skin. Otherwise the popup
        // and the service's current skin must both be ready: with IsCurrent false, IsReady true
        // and the skin not ready, the answer is false. The service is only asked once the popup
        // itself is ready, because of the short-circuiting.
        public bool IsDynamicDorvoChoiceOfferResultsReady => hub.DynamicDorvoChoiceOfferResults.IsCurrent
            || (hub.DynamicDorvoChoiceOfferResults.IsReady && DynamicDorvoChoiceOfferService.Instance.IsCurrentSkinReady);

        // Unlike the readiness test, this leaves the skin out and reports the popup's state alone.
        public bool IsDynamicDorvoChoiceOfferResultsShown => hub.DynamicDorvoChoiceOfferResults.IsShown;
        public ResultsPopup? EnsureDynamicDorvoChoiceOfferResults() => hub.DynamicDorvoChoiceOfferResults.Get<ResultsPopup>();

        public void ShowDynamicDorvoChoiceOfferResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.DynamicDorvoChoiceOfferResults.Show(rewards, onClaim, onClosed);

        public DynamicDorvoChoiceOfferMenuButton? DynamicDorvoChoiceOfferMenuButton =>
            hub.MenuButtons.DynamicDorvoChoiceOffer.Button;

        public void AttachDynamicDorvoChoiceOfferMenuButton(DynamicDorvoChoiceOfferMenuButton? button) =>
            hub.MenuButtons.DynamicDorvoChoiceOffer.Attach(button, hub.FlowOf<DynamicDorvoChoiceOfferAutoShowSequence>());

        // Needs the button itself, not null, whereas attaching accepts null. The slot is thereby
        // told which button is going away.
        public void DetachDynamicDorvoChoiceOfferMenuButton(DynamicDorvoChoiceOfferMenuButton button) =>
            hub.MenuButtons.DynamicDorvoChoiceOffer.Detach(button);

        // The comeback gift, the news and the shop

        public bool IsWelcomeBackResultsReady => hub.WelcomeBackResults.IsReady;
        public bool IsWelcomeBackResultsShown => hub.WelcomeBackResults.IsShown;

        public void ShowWelcomeBackResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.WelcomeBackResults.Show(rewards, onClaim, onClosed);

        public bool IsNewsRewardsReady => hub.NewsRewards.IsReady;
        public bool IsNewsRewardsShown => hub.NewsRewards.IsShown;

        // The message comes first here but last in the popup's Show, after the callbacks, so keep
        // the two orders apart when you change either signature.
        public void ShowNewsRewards(string message, IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.NewsRewards.Show(rewards, onClaim, onClosed, message);

        // For the shop and no-ads popups this class only reports state; it has no method that
        // shows them.
        public bool IsShopResultsReady => hub.ShopResults.IsReady;
        public bool IsShopResultsShown => hub.ShopResults.IsShown;
        public bool IsNoAdsResultsReady => hub.NoAdsResults.IsReady;
        public bool IsNoAdsResultsShown => hub.NoAdsResults.IsShown;
    }
}
