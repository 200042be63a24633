using System.Numerics;
using Core.UI;
using Engine.Loop;
using Engine.UI;

namespace Core.LiveOps.InviteFriends;

/// <summary>Points at the menu's button, then at the screen's info button, whose demo gives the first invitation away.</summary>
public sealed class InviteFriendsTutorialSequence : FeatureSequence<InviteFriendsService>, IMenuLoopUncounted
{
    const float TutorialStartDelay = 0.5f, SecondStepDelay = 0.35f, DemoSettleDelay = 0.3f;

    public override string Name => "InviteFriends_Tutorial";

    public override IReadOnlyList<ScreenSlot> Opens => [Hub.InviteFriendsUI];

    static InviteFriendsMenuButton? Button => EventCollectButtons.Find<InviteFriendsMenuButton>();

    protected override bool IsDue() => Feature.NeedsIntro && IsShown(Button) && !Hub.InviteFriendsUI.IsShown;

    protected override async Promise RunAsync()
    {
        var (button, tint) = (Button, Hub.TutorialTint);
        if (button == null || tint == null) return;
        try
        {
            if (!await LeadToButtonAsync(button, tint)) return;
            Hub.ShowInviteFriendsUI(true, InviteFriendsOpenSource.Tutorial);
            var screen = Hub.InviteFriendsUI.Get<InviteFriendsScreen>();
            if (screen != null) await LeadToInfoAsync(screen, tint, button.TutorialInfoIntroSeconds);
        }
        finally { UIController.Deactivate(tint.Owner); }

        Feature.AcknowledgeIntro();
        await WaitWhileShownAsync(Hub.InviteFriendsUI);
    }

    static bool IsShown(InviteFriendsMenuButton? button) =>
        button != null && button.Owner.IsActive && button.Face == MenuButtonFace.Active;

    /// <returns>False if the button has gone, with the menu or the feature: the introduction then stays due.</returns>
    static async Promise<bool> LeadToButtonAsync(InviteFriendsMenuButton button, TutorialTintCanvas tint)
    {
        bool isTapped = false;
        button.IntroTapped += OnTapped;
        try
        {
            using (UIInputBlocker.Instance.Block())
            {
                await Promise.Wait(TutorialStartDelay);
                var column = IsShown(button) ? MenuIconSlider.ColumnOf(button.Owner) : null;
                if (column != null) await column.ScrollIntoViewAsync(button.Get<Rect>());
                if (!IsShown(button)) return false;
                Feature.NotifyTutorialStarted();
                bool isRight = column != null && column.ColumnSide == MenuIconSlider.Side.Right;
                await tint.ShowAsync(button.Get<Canvas>(), isRight ? -Vector2.UnitX : Vector2.UnitX);
            }

            while (!isTapped && IsShown(button) && Feature.NeedsIntro) await Promise.NextFrame();
            using (UIInputBlocker.Instance.Block()) await tint.HideAsync();
            return IsShown(button);
        }
        finally { button.IntroTapped -= OnTapped; }

        void OnTapped() => isTapped = true;
    }

    static async Promise LeadToInfoAsync(InviteFriendsScreen screen, TutorialTintCanvas tint, float leastInfoSeconds)
    {
        double? tappedAt = null;
        screen.InfoTapped += OnTapped;
        screen.TutorialInfoTapArmed = true;
        try
        {
            using (UIInputBlocker.Instance.Block())
            {
                await Promise.Wait(SecondStepDelay);
                if (screen.IsOpen) await tint.ShowAsync(screen.InfoHighlightCanvas, new Vector2(1, -1));
            }

            while (tappedAt == null && screen.IsOpen && Feature.NeedsIntro) await Promise.NextFrame();
        }
        finally
        {
            screen.InfoTapped -= OnTapped;
            screen.TutorialInfoTapArmed = false;
        }

        using var hold = UIInputBlocker.Instance.Block();
        await tint.HideAsync();
        if (tappedAt == null) return;
        while (screen.IsOpen && screen.TutorialDemoRunning) await Promise.NextFrame();
        if (screen.IsOpen) await Promise.Wait(DemoSettleDelay);
        while (screen.IsOpen && screen.IsInfoShown && Time.Now - tappedAt < leastInfoSeconds) await Promise.NextFrame();

        void OnTapped()
        {
            tappedAt = Time.Now;
            tint.Owner.SetActive(false);
        }
    }
}
