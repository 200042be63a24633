/*
 * Forwards calls made on the hub to the slot that holds an event's screen, results popup or menu
 * button, so that callers name the event and not the slot. Showing usually passes the caller's
 * flag and cause straight to the slot, while attaching a menu button first looks up its flows
 * through FlowOf and hands both to a MenuButtonSlot. Daily task results also notify their service,
 * the league popups share one private helper, and the daily reward screen logs when it can't be
 * built. No state is kept here; it lives in the hub's slots and the services.
 */
using Core.Analytics;
using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.LiveOps.DailyReward;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.InviteFriends;
using Core.LiveOps.PowerPlay;
using Core.LiveOps.PushTheTempo;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.TroubleTrap;

namespace Core;

/// <summary>
/// Methods of the hub for the screens of each event. An Ensure method builds its screen without showing it, and returns null if
/// that isn't possible now. The game calls the <see cref="FeatureScreen"/> or <see cref="ResultsSlot"/>.
/// </summary>
public static class EventShortcuts
{
    extension(UIController hub)
    {
        // Lantern Darts

        public SceneObject? EnsureDartNightUI() => hub.DartNightUI.Ensure();
        // One method serves both directions, so a caller that hides the screen must still pass a
        // cause.
        public void ShowDartNightUI(bool show, OpenCause openCause) => hub.DartNightUI.Show(show, openCause);
        public SceneObject? EnsureDartNightStartPopup() => hub.DartNightStartPopup.Ensure();
        public void ShowDartNightStartPopup(bool show, OpenCause openCause) => hub.DartNightStartPopup.Show(show, openCause);
        public void ShowDartNightInfo(bool show) => hub.DartNightInfoUI.Show(show);

        public bool IsDartNightResultsReady => hub.DartNightResults.IsReady;
        public bool IsDartNightResultsShown => hub.DartNightResults.IsShown;
        // Typed as the popup itself, where the Ensure methods of the screens give a scene object,
        // so callers needn't look the component up.
        public ResultsPopup? EnsureDartNightResults() => hub.DartNightResults.Get<ResultsPopup>();

        // The kind goes to the slot unchanged and has to be chosen by the caller, unlike the daily
        // task or Tower Trap results, which pass none.
        public void ShowDartNightResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed, string kind) =>
            hub.DartNightResults.Show(rewards, onClaim, onClosed, kind);

        // Null until a button is attached and again once that button is detached, so check it
        // before use.
        public DartNightMenuButton? DartNightMenuButton => hub.MenuButtons.DartNight.Button;

        // FlowOf runs for both flows before Attach is entered. Even a null button therefore needs
        // both flows to exist, or the lookup throws, although Attach would then return without
        // grafting anything.
        public void AttachDartNightMenuButton(DartNightMenuButton? button) => hub.MenuButtons.DartNight.Attach(
            button, hub.FlowOf<DartNightAutoShowAtStartSequence>(), hub.FlowOf<DartNightAutoCollectSequence>());

        // Lifeguard's List

        public SceneObject? EnsureDailyTaskUI() => hub.DailyTaskUI.Ensure();
        public void ShowDailyTaskUI(bool show, OpenCause openCause) => hub.DailyTaskUI.Show(show, openCause);
        // Only opens the popup: there is no flag to hide it and no cause to pass.
        public void ShowDailyTaskTutorial() => hub.DailyTaskTutoPopup.Show();
        public SceneObject? EnsureDailyTaskNotificationUI() => hub.DailyTaskNotificationUI.Ensure();

        public bool IsDailyTaskResultsReady => hub.DailyTaskResults.IsReady;
        public bool IsDailyTaskResultsShown => hub.DailyTaskResults.IsShown;
        public ResultsPopup? EnsureDailyTaskResults() => hub.DailyTaskResults.Get<ResultsPopup>();

        /// <summary>The flow that pays the milestones notifies the service itself, before they are paid.</summary>
        public void ShowDailyTaskResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed)
        {
            // Stops before the service hears of an opening when no popup can be built. Neither
            // callback is run here in that case, so a caller can't count on onClosed to carry on.
            if (hub.EnsureDailyTaskResults() == null) return;
            // Comes before Show, so the service has heard of the opening by the time the slot can
            // run a callback.
            DailyTaskService.Instance.NotifyResultsOpened();
            // Adding the delegates gives one that runs NotifyResultsClosed first and onClosed
            // after it. With a null onClosed the sum is just the service's method, so the service
            // is told of the closing either way.
            hub.DailyTaskResults.Show(rewards, onClaim, DailyTaskService.Instance.NotifyResultsClosed + onClosed);
        }

        public DailyTaskMenuButton? DailyTaskMenuButton => hub.MenuButtons.DailyTask.Button;

        // Four flows go along with the button. Each is grafted onto the host that FlowOf found for
        // it, and the slot remembers those hosts so that detaching the button can clear them.
        public void AttachDailyTaskMenuButton(DailyTaskMenuButton? button) => hub.MenuButtons.DailyTask.Attach(
            button, hub.FlowOf<DailyTaskAutoShowAtStartSequence>(), hub.FlowOf<DailyTaskRewardSequence>(),
            hub.FlowOf<DailyTaskAutoShowAtStageChangeSequence>(), hub.FlowOf<DailyTaskResolveSequence>());

        // Promenade Cup

        public bool IsAnyBrumoLeagueUIShown => hub.BrumoLeagueUI.IsShown || hub.BrumoLeagueInfoUI.IsShown
            || hub.BrumoLeagueFinishUI.IsShown || hub.BrumoLeagueRewardsUI.IsShown;

        public SceneObject? EnsureBrumoLeagueUI() => hub.BrumoLeagueUI.Ensure();
        public void ShowBrumoLeagueUI(bool show, OpenCause openCause) => hub.BrumoLeagueUI.Show(show, openCause);
        public SceneObject? EnsureBrumoLeagueInfoUI() => hub.BrumoLeagueInfoUI.Ensure();
        public void ShowBrumoLeagueInfo(bool show) => hub.BrumoLeagueInfoUI.Show(show);
        public SceneObject? EnsureBrumoLeagueFinishUI() => hub.BrumoLeagueFinishUI.Ensure();

        // The acknowledge method is bound to the service before the helper is called, so the
        // service instance is read even when show is false. The method itself runs only from the
        // claim callback.
        public void ShowBrumoLeagueFinish(bool show) =>
            ShowLeagueResults(hub.BrumoLeagueFinishUI, show, "finish", BrumoLeagueService.Instance.AcknowledgeFinishPopup);

        public SceneObject? EnsureBrumoLeagueRewardsUI() => hub.BrumoLeagueRewardsUI.Ensure();

        // Works as the finish popup does, with its own slot, label and acknowledge method. Both
        // popups list the same pending rewards of the league service.
        public void ShowBrumoLeagueRewards(bool show) =>
            ShowLeagueResults(hub.BrumoLeagueRewardsUI, show, "rewards", BrumoLeagueService.Instance.AcknowledgeRewardsPopup);

        public BrumoLeagueMenuButton? BrumoLeagueMenuButton => hub.MenuButtons.BrumoLeague.Button;

        // The league's slot was made without a screen, so attaching stores the button and grafts
        // the four flows, but hands the button to no screen.
        public void AttachBrumoLeagueMenuButton(BrumoLeagueMenuButton? button) => hub.MenuButtons.BrumoLeague.Attach(
            button, hub.FlowOf<BrumoLeagueEndOfWeekSequence>(), hub.FlowOf<BrumoLeagueEndRewardSequence>(),
            hub.FlowOf<BrumoLeagueWeekStartSequence>(), hub.FlowOf<BrumoLeagueTutorialSequence>());

        // Boardwalk Buggies

        public SceneObject? EnsurePowerPlayUI() => hub.PowerPlayUI.Ensure();
        public void ShowPowerPlayUI(bool show, OpenCause openCause) => hub.PowerPlayUI.Show(show, openCause);
        public SceneObject? EnsurePowerPlayStartPopup() => hub.PowerPlayStartPopupUI.Ensure();
        public void ShowPowerPlayStartPopup(bool show, OpenCause openCause) => hub.PowerPlayStartPopupUI.Show(show, openCause);
        public void ShowPowerPlayInfo(bool show) => hub.PowerPlayInfoUI.Show(show);

        // Reads the same slot state as IsPowerPlayResultsReady, so a change to one needs the same
        // change to the other to keep them in agreement.
        public bool HasPowerPlayResultPopup => hub.PowerPlayResults.IsReady;
        public bool IsPowerPlayResultsReady => hub.PowerPlayResults.IsReady;
        public bool IsPowerPlayResultsShown => hub.PowerPlayResults.IsShown;
        public ResultsPopup? EnsurePowerPlayResults() => hub.PowerPlayResults.Get<ResultsPopup>();

        // RankReward tells these rewards from the join bonus, which ShowPowerPlayStartReward puts
        // in the same slot under its own kind.
        public void ShowPowerPlayResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.PowerPlayResults.Show(rewards, onClaim, onClosed, PowerPlayEventController.RankReward);

        // The start reward has no slot of its own: this and the two members after it ask the slot
        // of the rank results.
        public bool IsPowerPlayStartRewardReady => hub.PowerPlayResults.IsReady;
        // True while the rank results are open as well, so it can't tell a caller which of the two
        // popups is on screen.
        public bool IsPowerPlayStartRewardShown => hub.PowerPlayResults.IsShown;
        public ResultsPopup? EnsurePowerPlayStartReward() => hub.PowerPlayResults.Get<ResultsPopup>();

        /// <summary>The rewards are paid already. Without a popup the timed ones among them start at once.</summary>
        public void ShowPowerPlayStartReward(IReadOnlyList<Reward> rewards, Action? onClosed) => hub.PowerPlayResults.Show(
            rewards, onClaim: null, TimedRewards.ActivateAllBanked + onClosed, PowerPlayEventController.JoinBonus);

        // Crab Crossing

        public void ShowTroubleTrapUI(bool show, TroubleTrapScreen.OpenMode openMode, OpenCause openCause)
        {
            // Opening goes to the overload with two arguments, which takes the mode, so this is no
            // recursion. Closing goes straight to the slot, and the mode and cause are then
            // ignored.
            if (show) hub.ShowTroubleTrapUI(openMode, openCause);
            else hub.TroubleTrapUI.Close();
        }

        public void ShowTroubleTrapStartPopup(bool show, OpenCause openCause) => hub.TroubleTrapStartPopup.Show(show, openCause);
        public void ShowTroubleTrapStartAnimationPopup(bool show) => hub.TroubleTrapStartAnimationPopup.Show(show);
        public void ShowTroubleTrapInfo(bool show) => hub.TroubleTrapInfoUI.Show(show);

        public bool IsTroubleTrapResultsReady => hub.TroubleTrapResults.IsReady;
        public bool IsTroubleTrapResultsShown => hub.TroubleTrapResults.IsShown;
        public ResultsPopup? EnsureTroubleTrapResults() => hub.TroubleTrapResults.Get<ResultsPopup>();

        public void ShowTroubleTrapResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.TroubleTrapResults.Show(rewards, onClaim, onClosed);

        // Crumbly Castle

        public SceneObject? EnsureTowerTrapUI() => hub.TowerTrapUI.Ensure();

        public void ShowTowerTrapUI(bool show, TowerTrapScreen.OpenMode openMode, OpenCause openCause)
        {
            // The flag picks the route here too: true passes the mode and cause to the overload
            // with two arguments, false closes the slot and uses neither.
            if (show) hub.ShowTowerTrapUI(openMode, openCause);
            else hub.TowerTrapUI.Close();
        }

        public SceneObject? EnsureTowerTrapStartPopup() => hub.TowerTrapStartPopupUI.Ensure();
        public void ShowTowerTrapStartPopup(bool show, OpenCause openCause) => hub.TowerTrapStartPopupUI.Show(show, openCause);
        public void ShowTowerTrapInfo(bool show) => hub.TowerTrapInfoUI.Show(show);

        /// <returns>Whether it is shown now.</returns>
        public bool ShowTowerTrapStartAnimation(bool show) => hub.TowerTrapStartAnimationUI.Show(show);

        public bool IsTowerTrapResultsShown => hub.TowerTrapResults.IsShown;
        public ResultsPopup? EnsureTowerTrapResults() => hub.TowerTrapResults.Get<ResultsPopup>();

        public void ShowTowerTrapResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.TowerTrapResults.Show(rewards, onClaim, onClosed);

        // Light the Lighthouse

        public SceneObject? EnsureRoadRunnerUI() => hub.RoadRunnerUI.Ensure();
        public void ShowRoadRunnerUI(bool show, OpenCause openCause) => hub.RoadRunnerUI.Show(show, openCause);
        public void ShowRoadRunnerInfo(bool show) => hub.RoadRunnerInfoUI.Show(show);

        public bool IsRoadRunnerResultsReady => hub.RoadRunnerResults.IsReady;
        public bool IsRoadRunnerResultsShown => hub.RoadRunnerResults.IsShown;
        public ResultsPopup? EnsureRoadRunnerResults() => hub.RoadRunnerResults.Get<ResultsPopup>();

        public void ShowRoadRunnerResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.RoadRunnerResults.Show(rewards, onClaim, onClosed);

        // Pier Wheel

        public SceneObject? EnsurePushTheTempoUI() => hub.PushTheTempoUI.Ensure();
        public void ShowPushTheTempoUI(bool show, OpenCause openCause) => hub.PushTheTempoUI.Show(show, openCause);
        // The probabilities have a slot apart from the main screen's, so this says nothing about
        // whether PushTheTempoUI is open.
        public bool IsPushTheTempoProbabilitiesShown => hub.PushTheTempoProbabilitiesUI.IsShown;
        public SceneObject? EnsurePushTheTempoProbabilitiesUI() => hub.PushTheTempoProbabilitiesUI.Ensure();
        public void ShowPushTheTempoProbabilitiesUI(bool show) => hub.PushTheTempoProbabilitiesUI.Show(show);

        public bool IsPushTheTempoResultsReady => hub.PushTheTempoResults.IsReady;
        public bool IsPushTheTempoResultsShown => hub.PushTheTempoResults.IsShown;
        public ResultsPopup? EnsurePushTheTempoResults() => hub.PushTheTempoResults.Get<ResultsPopup>();

        public void ShowPushTheTempoResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.PushTheTempoResults.Show(rewards, onClaim, onClosed);

        public PushTheTempoMenuButton? PushTheTempoMenuButton => hub.MenuButtons.PushTheTempo.Button;

        // The slot knows the PushTheTempoUI screen, so besides grafting the two flows, attaching
        // hands the button to that screen if it is built and accepts one.
        public void AttachPushTheTempoMenuButton(PushTheTempoMenuButton? button) => hub.MenuButtons.PushTheTempo.Attach(
            button, hub.FlowOf<PushTheTempoAutoShowAtStartSequence>(), hub.FlowOf<PushTheTempoEndRewardSequence>());

        // Washed Ashore

        public SceneObject? EnsureDailyRewardEventUI()
        {
            var screen = hub.DailyRewardEventUI.Ensure();
            // Only reports the failure. Null still goes back to the caller, which has to handle
            // it.
            if (screen == null) Log.Error("[DailyRewardEventMenuButton]: canvasref go null]");
            return screen;
        }

        public void ShowDailyRewardEventUI(bool show, OpenCause openCause)
        {
            // The order of the tests matters. With show true the screen is built first, and if
            // that fails two errors are logged, one by EnsureDailyRewardEventUI and one here. With
            // show false the build is skipped, so no screen is created just to be hidden, and a
            // screen that doesn't exist yet ends in the second branch with an error. Show is
            // reached only with an existing screen.
            if (show && hub.EnsureDailyRewardEventUI() == null) Log.Error("[DailyRewardEventMenuButton]: GO null]");
            else if (hub.DailyRewardEventUI.Existing == null) Log.Error("[DailyRewardEventMenuButton]: Component null]");
            else hub.DailyRewardEventUI.Show(show, openCause);
        }

        public bool IsDailyRewardResultsReady => hub.DailyRewardResults.IsReady;
        public bool IsDailyRewardResultsShown => hub.DailyRewardResults.IsShown;
        public ResultsPopup? EnsureDailyRewardResults() => hub.DailyRewardResults.Get<ResultsPopup>();

        public void ShowDailyRewardResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.DailyRewardResults.Show(rewards, onClaim, onClosed);

        public DailyRewardEventMenuButton? DailyRewardMenuButton => hub.MenuButtons.DailyReward.Button;

        // The auto-show flow is the only one passed, so its host is the only one that this call
        // adds to those cleared on detaching.
        public void AttachDailyRewardMenuButton(DailyRewardEventMenuButton? button) =>
            hub.MenuButtons.DailyReward.Attach(button, hub.FlowOf<DailyRewardEventAutoShowAtStartSequence>());

        // The journey, and the friends invited to it

        public void ShowJourneyUI(bool show, OpenCause openCause) => hub.JourneyUI.Show(show, openCause);

        public SceneObject? EnsureInviteFriendsUI() => hub.InviteFriendsUI.Ensure();
        public void ShowInviteFriendsWelcomeUI(bool show) => hub.InviteFriendsWelcomeUI.Show(show);

        public bool IsInviteFriendsResultsReady => hub.InviteFriendsResults.IsReady;
        public bool IsInviteFriendsResultsShown => hub.InviteFriendsResults.IsShown;
        public ResultsPopup? EnsureInviteFriendsResults() => hub.InviteFriendsResults.Get<ResultsPopup>();

        public void ShowInviteFriendsResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
            hub.InviteFriendsResults.Show(rewards, onClaim, onClosed);

        public InviteFriendsMenuButton? InviteFriendsMenuButton => hub.MenuButtons.InviteFriends.Button;

        // This slot has no screen either, so attaching stores the button and grafts the flows for
        // pending claims and the tutorial, with no screen to inform.
        public void AttachInviteFriendsMenuButton(InviteFriendsMenuButton? button) => hub.MenuButtons.InviteFriends.Attach(
            button, hub.FlowOf<InviteFriendsPendingClaimsSequence>(), hub.FlowOf<InviteFriendsTutorialSequence>());
    }

    /// <summary>
    /// Shared by the two league popups, which differ in slot, label and acknowledge method. The
    /// payout that acknowledge returns is dropped by the claim callback.
    /// </summary>
    static void ShowLeagueResults(ResultsSlot popup, bool show, string screen, Func<bool, BrumoLeagueRewards.Payout> acknowledge)
    {
        // Closing leaves the pending rewards unread. Showing aggregates them at the time of the
        // call, but acknowledges them only when the claim callback runs. No closing callback is
        // passed, so a popup closed without a claim acknowledges nothing from here.
        if (!show) popup.Close();
        else popup.Show(Reward.Aggregate(BrumoLeagueService.Instance.PendingRewards), () => acknowledge(false), null, screen);
    }
}
