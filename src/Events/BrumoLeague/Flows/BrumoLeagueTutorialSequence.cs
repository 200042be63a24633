using System.Numerics;
using Core.UI;
using Engine.Loop;
using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Introduces the league: an arrow leads the player to its button, and on its screen to the rules.</summary>
public sealed class BrumoLeagueTutorialSequence() : BrumoLeagueSequence("Tutorial"), IMenuLoopUncounted
{
    const float TutorialStartDelay = 0.5f, SecondStepDelay = 0.35f;

    /// <summary>The rules can't be closed for this long.</summary>
    const float InfoPopupIntroSeconds = 2.4f;

    static BrumoLeagueMenuButton? Button => EventCollectButtons.Find<BrumoLeagueMenuButton>();

    protected override bool IsDue() => Feature.NeedsIntro && Feature.HasActiveLobby && IsActive(Button);

    protected override async Promise RunAsync()
    {
        var button = Button;
        if (button == null) return;

        await LeadToButtonAsync(button);
        if (!IsDue() || !CanShow) return;
        Hub.BrumoLeagueUI.Show();
        var screen = Hub.BrumoLeagueUI.IsShown ? Hub.BrumoLeagueUI.Get<BrumoLeagueScreen>() : null;
        if (screen != null) await LeadToRulesAsync(screen);
        else if (Hub.BrumoLeagueInfoUI.Show()) await WaitOutInfoPopupIntroAsync(Time.UnscaledNow);

        Feature.AcknowledgeIntro();
        await WaitWhileShownAsync(Hub.BrumoLeagueInfoUI);
    }

    static bool IsActive(Component? target) => target != null && target.Enabled && target.Owner.IsActive;

    static async Promise LeadToButtonAsync(BrumoLeagueMenuButton button)
    {
        bool isTapped = false;
        button.IntroTapped += OnTapped;
        try
        {
            using (UIInputBlocker.Instance.Block())
            {
                await Promise.Wait(TutorialStartDelay);
                var column = button != null ? MenuIconSlider.ColumnOf(button.Owner) : null;
                if (column != null) await column.ScrollIntoViewAsync(button!.Get<Rect>());
            }

            // The button does nothing while the player is offline, and all else is dimmed.
            await PointUntilAsync(button!.HighlightCanvas, Vector2.UnitX,
                () => isTapped || !IsActive(button) || !Feature.IsUnlocked || !Feature.HasActiveLobby
                    || !BrumoLeagueOnlineGate.IsOnline);
        }
        finally { button!.IntroTapped -= OnTapped; }

        void OnTapped() => isTapped = true;
    }

    static async Promise LeadToRulesAsync(BrumoLeagueScreen screen)
    {
        double? tappedAt = null;
        screen.InfoTapped += OnTapped;
        try
        {
            using (UIInputBlocker.Instance.Block()) await Promise.Wait(SecondStepDelay);
            await PointUntilAsync(screen.InfoHighlightCanvas, new Vector2(1, -1), () => tappedAt != null || !IsActive(screen));
        }
        finally { screen.InfoTapped -= OnTapped; }

        if (tappedAt != null) await WaitOutInfoPopupIntroAsync(tappedAt.Value);

        void OnTapped() => tappedAt = Time.UnscaledNow;
    }

    /// <summary>Dims all but the target. Nothing can be touched while the tint comes and goes.</summary>
    static async Promise PointUntilAsync(Canvas target, Vector2 arrowDirection, Func<bool> isOver)
    {
        var tint = Hub.TutorialTint;
        if (tint == null || isOver()) return;

        using (UIInputBlocker.Instance.Block()) await tint.ShowAsync(target, arrowDirection);
        while (!isOver() && Feature.NeedsIntro && tint != null && tint.IsShowing)
            await Promise.YieldBeforeLateUpdate();
        if (tint == null) return;
        using (UIInputBlocker.Instance.Block()) await tint.HideAsync();
    }

    static async Promise WaitOutInfoPopupIntroAsync(double openedAt)
    {
        using var blocked = UIInputBlocker.Instance.Block();
        while (Hub.BrumoLeagueInfoUI.IsShown && Time.UnscaledNow < openedAt + InfoPopupIntroSeconds)
            await Promise.YieldBeforeLateUpdate();
    }
}
