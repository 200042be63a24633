using Core;
using Core.Gameplay;
using Core.LiveOps;
using Core.Lives;
using Core.UI;
using Desktop.Ads;
using DorvoBrumo.IAP;
using Engine.Input;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;

namespace Driver;

/// <summary>
/// A simulated player that navigates by touches alone, knowing no screen by name. It taps the green button if that costs nothing,
/// closes screens without rewards, tries the other buttons when stuck, and opens each new button of the menu.
/// </summary>
sealed class Person(Session session)
{
    const double ReadingSeconds = 0.4, GlanceSeconds = 0.1;

    /// <summary>The longest wait for buttons with a price, which hear no click until nobody has tapped for a moment.</summary>
    const double LongestRest = 1;

    /// <summary>The most taps on one button between two levels; lists have many "Claim" buttons with the same name.</summary>
    const int MostTaps = 6;

    /// <summary>With at most this many toys left, the player pays coins to continue.</summary>
    const int FewToys = 8;

    /// <summary>How many looks at a screen without a way out it takes before the player taps just anywhere.</summary>
    const int Patience = 5;

    readonly Dictionary<string, int> m_taps = [];
    readonly HashSet<string> m_visited = [];
    int m_idleLooks;

    /// <summary>Buys what is offered for money, once each.</summary>
    public bool Buys { get; init; }

    /// <summary>Opens the menu's buttons, and watches rewarded videos.</summary>
    public bool IsCurious { get; init; } = true;

    /// <summary>Taps the level button as soon as it can be touched.</summary>
    public bool IsHurried { get; init; }

    /// <summary>Closes whatever can be closed, since a green button may start a level.</summary>
    public bool WantsTheMenu { get; set; }

    /// <summary>Starts no level from there, but answers whatever opens.</summary>
    public bool StaysInTheMenu { get; init; }

    /// <summary>Called before each choice, once the screen has had time to settle.</summary>
    public Action? Looked { get; init; }

    public static bool CanShoot => LevelController.Instance != null && LevelController.Instance.State == AttemptState.Playing
        && BallController.Instance != null && BallController.Instance.CanShoot && !IsCovered;

    public static bool IsCovered =>
        UIController.Instance == null || UIController.Instance.IsAnyBlockingUIShown || LoadingScreen.IsVisible;

    /// <summary>The menu is visible, and nothing is about to open over it.</summary>
    public static bool IsInQuietMenu =>
        !IsCovered && UIController.Instance!.MainUI.IsActive && !MainSequenceService.Instance.IsExecuting;

    static bool IsInLevel => LevelController.Instance != null && !IsCovered && !IAPService.Store!.IsWaitingForPlayer
        && LevelController.Instance.State is AttemptState.Loading or AttemptState.Playing or AttemptState.Settling;

    /// <summary>Forgets earlier taps: a button that did nothing before the last level may work now.</summary>
    public void BeginLevel() => m_taps.Clear();

    /// <summary>Looks, and taps at most once.</summary>
    public void Step()
    {
        session.RunSeconds(IsHurried ? GlanceSeconds : ReadingSeconds);
        if (IsInLevel) return;
        // Whoever hurries pauses, too, once a button was tapped again and again.
        if (!IsHurried || m_taps.Values.Any(static taps => taps >= MostTaps)) session.TryRunUntil(HearsAllButtons, LongestRest);
        Looked?.Invoke();
        if (IsCurious && Scenes.FindComponents<HouseAdView>().Count > 0) return;
        var choices = Choice.OnOffer();
        bool isInMenu = IsInQuietMenu || (IsHurried && !IsCovered && UIController.Instance!.MainUI.IsActive);
        var choice = isInMenu ? ChooseInMenu(choices) : ChooseOnScreen(choices);
        m_idleLooks = choice == null ? m_idleLooks + 1 : 0;
        if (choice != null)
        {
            // All purchases share the store's sheet, so its tap counts start over.
            if (choice.Kind == ChoiceKind.Money) m_taps.Clear();
            m_taps[choice.Path] = TapsOf(choice) + 1;
            InputCommands.Tap(session, choice.Place);
        }
        else if (m_idleLooks % Patience == 0 && IsCovered)
        {
            InputCommands.Tap(session, Screen.Size * new System.Numerics.Vector2(0.5f, 0.06f));
        }
    }

    static bool HearsAllButtons() =>
        Scenes.FindComponents<Button>().TrueForAll(static button => button.HearsClicks || !button.IsActiveAndEnabled);

    Choice? ChooseInMenu(List<Choice> choices)
    {
        var start = choices.Find(choice => choice.Target.Get<LevelStartButton>() != null);
        // The store's sheet can lie over the menu as well.
        if (start == null) return choices.Find(choice => choice.Target.Name == "HomeTab") ?? ChooseOnScreen(choices);
        if (WantsTheMenu || StaysInTheMenu) return null;
        if (IsCurious && choices.Find(IsWorthAVisit) is { } door)
        {
            m_visited.Add(door.Path);
            return door;
        }

        WaitForALife();
        return start;
    }

    bool IsWorthAVisit(Choice choice)
    {
        if (choice.Target.GetAbove<MenuIconSlider>() == null || choice.Target.Get<Image>() == null || TapsOf(choice) > 0)
            return false;
        var badge = choice.Target.FindBelow("Badge");
        return !m_visited.Contains(choice.Path) || (badge != null && badge.IsActive);
    }

    Choice? ChooseOnScreen(List<Choice> choices)
    {
        // The menu and the HUD can be reached for a moment while something opens over them, or claimed prizes still fly.
        var hub = UIController.Instance;
        if (hub != null && (!hub.IsAnyBlockingUIShown || MainSequenceService.Instance.IsExecuting))
            choices.RemoveAll(choice => choice.Target.IsBelow(hub.GameplayUI) || (hub.MainUI.IsActive && m_idleLooks < 4 * Patience
                && (choice.Target.IsBelow(hub.MainUI) || choice.Target.IsBelow(hub.NavigationBar)
                || choice.Target.IsBelow(hub.LevelNumberUI))));
        WaitForALife();
        return choices.Find(choice => WantsTheMenu && choice.Kind == ChoiceKind.Close && TapsOf(choice) < MostTaps)
            ?? choices.Find(IsTempting)
            ?? choices.Find(choice => choice.Kind == ChoiceKind.Main && TapsOf(choice) < MostTaps)
            ?? choices.Where(choice => choice.Kind is ChoiceKind.Close or ChoiceKind.Other or ChoiceKind.Main)
                .MinBy(choice => (TapsOf(choice) / MostTaps, choice.Kind != ChoiceKind.Close, TapsOf(choice)));
    }

    bool IsTempting(Choice choice) => choice.Kind switch
    {
        ChoiceKind.Money => Buys && m_visited.Add(choice.Path),
        ChoiceKind.Video => IsCurious && TapsOf(choice) < (LevelController.Instance == null ? MostTaps : 1),
        ChoiceKind.Coins => IsCurious && TapsOf(choice) == 0 && LevelController.Instance != null
            && LevelController.Instance.State == AttemptState.OutOfMoves && LevelController.Instance.LevelObstaclesLeft <= FewToys,
        _ => false,
    };

    void WaitForALife()
    {
        if (!LifeService.HasInstance || LifeService.Instance.CanPlay) return;
        session.Clock.Advance(LifeService.Instance.TimeToFull);
        session.RunSeconds(1.1);
    }

    int TapsOf(Choice choice) => m_taps.GetValueOrDefault(choice.Path);
}
