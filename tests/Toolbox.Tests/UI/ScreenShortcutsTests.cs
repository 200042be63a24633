using Core.Analytics;
using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.DynamicDorvoChoiceOffer;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.TroubleTrap;
using Core.Shop.Data;
using Core.UI;
using Engine.Content;
using Engine.UI.Widgets;
using Foundation.Sequences;
using Game.Tests.UI;

namespace Toolbox.Tests.UI;

public sealed class ScreenShortcutsTests : HubTest
{
    /// <summary>Outside its weekly window the themed offer has no skin, and so no screens.</summary>
    public ScreenShortcutsTests()
    {
        DynamicDorvoChoiceOfferService.Instance.DebugSetVariantOverride("ice_cream");
        Assert.Contains("unlocks", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void Each_shortcut_shows_and_hides_its_own_screen()
    {
        (Action<bool, OpenCause> Show, ScreenSlot Screen)[] shortcuts =
        [
            (Hub.ShowDartNightUI, Hub.DartNightUI), (Hub.ShowDartNightStartPopup, Hub.DartNightStartPopup),
            (Hub.ShowDailyTaskUI, Hub.DailyTaskUI), (Hub.ShowBrumoLeagueUI, Hub.BrumoLeagueUI),
            (Hub.ShowPowerPlayUI, Hub.PowerPlayUI), (Hub.ShowPowerPlayStartPopup, Hub.PowerPlayStartPopupUI),
            (Hub.ShowTroubleTrapStartPopup, Hub.TroubleTrapStartPopup), (Hub.ShowTowerTrapStartPopup, Hub.TowerTrapStartPopupUI),
            (Hub.ShowRoadRunnerUI, Hub.RoadRunnerUI), (Hub.ShowPushTheTempoUI, Hub.PushTheTempoUI),
            (Hub.ShowDailyRewardEventUI, Hub.DailyRewardEventUI), (Hub.ShowJourneyUI, Hub.JourneyUI),
            (Hub.ShowStepOfferUI, Hub.StepOfferUI), (Hub.ShowWatchAndWinOfferUI, Hub.WatchAndWinOfferUI),
            (Hub.ShowProgressOfferUI, Hub.ProgressOfferUI), (Hub.ShowWelcomeOfferUI, Hub.WelcomeOfferUI),
            (Hub.ShowOnePlusOneOfferUI, Hub.OnePlusOneOfferUI), (Hub.ShowDorvoChoiceOfferUI, Hub.DorvoChoiceOfferUI),
            (Hub.ShowDynamicDorvoChoiceOfferUI, Hub.DynamicDorvoChoiceOfferUI),
            ((show, cause) => Hub.ShowTroubleTrapUI(show, TroubleTrapScreen.OpenMode.Manual, cause), Hub.TroubleTrapUI),
            ((show, cause) => Hub.ShowTowerTrapUI(show, TowerTrapScreen.OpenMode.Manual, cause), Hub.TowerTrapUI),
            (Plain(Hub.ShowDartNightInfo), Hub.DartNightInfoUI), (Plain(Hub.ShowBrumoLeagueInfo), Hub.BrumoLeagueInfoUI),
            (Plain(Hub.ShowBrumoLeagueFinish), Hub.BrumoLeagueFinishUI),
            (Plain(Hub.ShowBrumoLeagueRewards), Hub.BrumoLeagueRewardsUI), (Plain(Hub.ShowPowerPlayInfo), Hub.PowerPlayInfoUI),
            (Plain(Hub.ShowTroubleTrapStartAnimationPopup), Hub.TroubleTrapStartAnimationPopup),
            (Plain(Hub.ShowTroubleTrapInfo), Hub.TroubleTrapInfoUI), (Plain(Hub.ShowTowerTrapInfo), Hub.TowerTrapInfoUI),
            (Plain(show => Hub.ShowTowerTrapStartAnimation(show)), Hub.TowerTrapStartAnimationUI),
            (Plain(Hub.ShowRoadRunnerInfo), Hub.RoadRunnerInfoUI),
            (Plain(Hub.ShowPushTheTempoProbabilitiesUI), Hub.PushTheTempoProbabilitiesUI),
            (Plain(Hub.ShowInviteFriendsWelcomeUI), Hub.InviteFriendsWelcomeUI),
            (Plain(Hub.ShowSettingsUI), Hub.SettingsUI), (Plain(Hub.ShowGameplaySettingsUI), Hub.GameplaySettingsUI),
            (Plain(Hub.ShowTermsPrivacyUI), Hub.TermsPrivacyUI), (Plain(Hub.ShowProfileUI), Hub.ProfileUI),
            (Plain(Hub.ShowEditProfileUI), Hub.EditProfileUI), (Plain(Hub.ShowNameChangeUI), Hub.NameChangeUI),
            (Plain(Hub.ShowConfirmSwitchUI), Hub.ConfirmSwitchUI), (Plain(Hub.ShowDeleteAccountUI), Hub.DeleteAccountUI),
            (Plain(Hub.ShowSignOutUI), Hub.SignOutUI), (Plain(Hub.ShowAccountUpdateUI), Hub.AccountUpdateUI),
            (Plain(Hub.ShowRestartUI), Hub.RestartUI), (Plain(Hub.ShowSignInResultUI), Hub.SignInResultUI),
            (Plain(Hub.ShowQuitPopup), Hub.QuitPopup), (Plain(Hub.ShowRemoveAdsPopup), Hub.RemoveAdsPopup),
            (Plain(show => Hub.ShowUseBooster(show)), Hub.UseBoosterUI),
            (Plain(show => Hub.ShowEventWarning(EventWarningSurface.Quit, show)), Hub.EventWarningQuitUI),
        ];
        foreach (var (show, screen) in shortcuts)
        {
            show(true, OpenCause.Auto);
            Assert.True(screen.IsShown, screen.Template);
            show(false, OpenCause.Auto);
            RunSeconds(0.3);
            Assert.False(screen.IsShown, screen.Template);
        }
    }

    [Fact]
    public void Each_shortcut_hands_its_rewards_over_in_its_own_popup()
    {
        (Action<IReadOnlyList<Reward>, Action?, Action?> Show, ResultsSlot Results)[] shortcuts =
        [
            ((rewards, claim, closed) => Hub.ShowDartNightResults(rewards, claim, closed, "steps"), Hub.DartNightResults),
            (Hub.ShowDailyTaskResults, Hub.DailyTaskResults), (Hub.ShowPowerPlayResults, Hub.PowerPlayResults),
            ((rewards, _, closed) => Hub.ShowPowerPlayStartReward(rewards, closed), Hub.PowerPlayResults),
            (Hub.ShowTroubleTrapResults, Hub.TroubleTrapResults), (Hub.ShowTowerTrapResults, Hub.TowerTrapResults),
            (Hub.ShowRoadRunnerResults, Hub.RoadRunnerResults), (Hub.ShowPushTheTempoResults, Hub.PushTheTempoResults),
            (Hub.ShowDailyRewardResults, Hub.DailyRewardResults), (Hub.ShowInviteFriendsResults, Hub.InviteFriendsResults),
            (Hub.ShowStepOfferResults, Hub.StepOfferResults), (Hub.ShowWatchAndWinOfferResults, Hub.WatchAndWinOfferResults),
            (Hub.ShowProgressOfferResults, Hub.ProgressOfferResults), (Hub.ShowWelcomeOfferResults, Hub.WelcomeOfferResults),
            (Hub.ShowOnePlusOneOfferResults, Hub.OnePlusOneOfferResults),
            (Hub.ShowDorvoChoiceOfferResults, Hub.DorvoChoiceOfferResults),
            (Hub.ShowDynamicDorvoChoiceOfferResults, Hub.DynamicDorvoChoiceOfferResults),
            (Hub.ShowWelcomeBackResults, Hub.WelcomeBackResults),
            ((rewards, claim, closed) => Hub.ShowNewsRewards("Hello", rewards, claim, closed), Hub.NewsRewards),
        ];
        foreach (var (show, results) in shortcuts)
        {
            int closes = 0;
            show([new Reward(GameResourceType.Coin, 10)], null, () => closes++);
            Assert.True(results.IsShown, results.Template);
            results.CloseAtOnce();
            Assert.True(closes == 1, results.Template);
        }
    }

    [Fact]
    public void A_detached_button_takes_its_flow_out_of_the_queue_until_the_next_is_attached()
    {
        var owner = new SceneObject("Button");
        owner.SetActive(false);
        var button = owner.Add<DynamicDorvoChoiceOfferMenuButton>();
        Hub.AttachDynamicDorvoChoiceOfferMenuButton(button);
        Hub.DetachDynamicDorvoChoiceOfferMenuButton(button);
        Assert.Null(MenuFlows.Find<DynamicDorvoChoiceOfferAutoShowSequence>());

        Hub.AttachDynamicDorvoChoiceOfferMenuButton(button);
        Assert.NotNull(MenuFlows.Find<DynamicDorvoChoiceOfferAutoShowSequence>());
        Assert.Same(button, Hub.DynamicDorvoChoiceOfferMenuButton);
    }

    [Fact]
    public void The_screen_and_the_flows_follow_the_last_attached_button()
    {
        var screen = new FeatureScreen(Template<LinkedScreen>("Linked"));
        var slot = new MenuButtonSlot<Button>("Invite Friends", screen);
        var (a, b) = (new SceneObject("A").Add<Button>(), new SceneObject("B").Add<Button>());
        var (intro, reward, flowOfA, flowOfB) = (new MenuFlow(), new MenuFlow(), new MenuFlow(), new MenuFlow());
        slot.Attach(a, (intro, flowOfA), (reward, flowOfA));
        var linked = screen.Get<LinkedScreen>()!;
        Assert.Same(a, linked.MenuButton);

        slot.Attach(b, (intro, flowOfB), (reward, null));
        slot.Attach(b);
        slot.Detach(a);
        Assert.Contains("An Invite Friends menu button", Assert.Single(TakeProblems()));
        Assert.Equal([flowOfB, flowOfA], intro.Children.Concat(reward.Children));
        Assert.Same(b, linked.MenuButton);

        slot.Detach(b);
        Assert.True(linked.MenuButton == null && !intro.Children.Any());
    }

    [Theory]
    [InlineData("features/dart-night/flows/Reward", null)]
    [InlineData("features/dart-night/flows/Gone", "resolved to null")]
    [InlineData("", "unassigned")]
    public void A_flow_that_cannot_be_loaded_is_reported(string path, string? problem)
    {
        var flow = UIController.LoadSequence(new AssetReference<Sequence>(path), "m_flow");

        Assert.Equal(problem == null, flow != null && flow == Hub.DartNightRewardSequence);
        Assert.Equal(problem == null ? 0 : 1, TakeProblems().Count(text => text.Contains(problem ?? "")));
    }

    static Action<bool, OpenCause> Plain(Action<bool> show) => (shows, _) => show(shows);

    sealed class LinkedScreen : Popup, IMenuButtonScreen<Button>
    {
        public Button? MenuButton { get; set; }
    }
}
