using System.Globalization;
using Core;
using Core.Boosters;
using Core.Gameplay;
using Core.Lives;
using Core.LiveOps;
using Core.Texts;
using Core.UI;
using Desktop.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Audio;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;
using Foundation;

namespace Driver;

/// <summary>
/// Looks at the game as an attentive player does: what was held is let go, what is owed is paid, and the numbers on the screen are
/// true. It knows no event or offer by name.
/// </summary>
sealed class Watcher
{
    /// <summary>In frames.</summary>
    const int Glance = 6, Gaze = 30;

    /// <summary>In seconds: how long the game takes at most to come to rest, after which nothing may still move.</summary>
    const double LongestUnrest = 6.5;

    /// <summary>In seconds: signing in takes several calls to the server, each of which is given up only after 30.</summary>
    const double LongestCover = 150;

    static Watcher? s_current;

    readonly Session m_session;
    readonly Dictionary<string, (int Since, int LastSeen)> m_held = [];
    readonly Dictionary<string, int> m_owed = [];
    readonly Dictionary<int, (int Objects, int Listeners, long Heap)> m_atRest = [];
    string m_player = "";
    int m_level, m_lastPaid;

    Watcher(Session session)
    {
        m_session = session;
        session.FrameRan += Look;
        TalvenAnalytics.AddOnBeforeSendEventListener(this, evt =>
        {
            if (Ledger.IsEntry(evt)) m_lastPaid = Time.Frame;
        });
    }

    static UIController? Hub => UIController.Instance;

    static bool IsAdShown => Scenes.FindComponents<HouseAdView>().Count > 0;

    static bool IsMenuQuiet => UIController.IsMenuQuiet && !MainSequenceService.Instance.HasDueFlow;

    [Command("watch", "from here on fails when something stays held, or a reward that was owed is gone without having been paid")]
    static void Watch(Session session) => s_current ??= new Watcher(session);

    [Command("rest", "touches nothing for some seconds; then all that is shown must be true")]
    static void Rest(Session session)
    {
        session.RunSeconds(LongestUnrest);
        if (IsAdShown) return;
        OutputCommands.Check(session);
        if (Hub != null && (FindLie() ?? s_current?.FindLeftovers(Hub)) is { } fault) throw session.Failure(fault);
    }

    void Look()
    {
        if (Time.Frame % Glance != 0 || Hub == null) return;
        LookForHolds(Hub);
        LookAtProgress();
    }

    void LookForHolds(UIController hub)
    {
        var queue = MainSequenceService.Instance;
        bool isQuiet = IsMenuQuiet, isAd = IsAdShown;
        bool isCovered = LoadingScreen.IsVisible || hub.FullScreenProgress.IsShown || hub.PurchaseProgress.IsShown;
        var counter = RewardCoinCollector.Instance != null ? RewardCoinCollector.Instance.CoinView : null;
        Hold("the coin counter", isQuiet && counter != null && counter.IsCollectAnimating, 4);
        Hold("the queue of the menu", queue.IsPaused && !hub.PlayPopup.IsShown, 4);
        Hold("input", isQuiet && UIInputBlocker.Instance.IsBlocked, 4);
        Hold("a cover", isCovered && !isAd, LongestCover);
        Hold("a flow without a screen", queue.IsExecuting && !hub.IsAnyBlockingUIShown && !isCovered, 30);
        foreach (var side in Enum.GetValues<MenuIconSlider.Side>())
        {
            var column = MenuIconSlider.Find(side);
            Hold($"the {side} column", isQuiet && column != null && column.IsCollectLocked, 6);
        }

        foreach (var bar in Scenes.FindComponents<AnimatedUIVisibility>())
            Hold($"{bar.Owner.Name} out of the window", isQuiet && bar.Owner.IsActive && !bar.IsVisible, 4);
        foreach (var popup in Scenes.FindComponents<Popup>())
            Hold($"{popup.Owner.Name} while it closes", popup.IsOpen && popup.IsClosing, 5);
        if (Time.Frame % Gaze == 0)
            Hold("every button", !isAd && !isCovered && !Person.CanShoot && Choice.OnOffer().Count == 0, 15);
    }

    /// <summary>Fails when something has been held for too long.</summary>
    void Hold(string what, bool isHeld, double seconds)
    {
        if (!isHeld) return;

        // Not seen at the last look: it was let go meanwhile, or was another object of the name.
        if (!m_held.TryGetValue(what, out var held) || Time.Frame - held.LastSeen > Gaze) held.Since = Time.Frame;
        m_held[what] = (held.Since, Time.Frame);
        if (Time.Frame - held.Since > Session.FramesIn(seconds))
            throw Stop($"stuck: {what} is held for over {seconds} seconds");
    }

    void LookAtProgress()
    {
        var (save, player) = (PlayerSaveService.Instance, BackendService.Instance.PlayerId);
        bool isSameSave = player == m_player && !save.IsResetPending && !save.IsSwitchResetPending;
        m_player = player;
        int level = PlayerLevel.Value;
        if (isSameSave && level < m_level) throw Stop($"the player has fallen from level {m_level} to {level}");
        m_level = level;
        foreach (var feature in Service.Services.OfType<ILiveOpsFeature>())
        {
            int owed = feature.OwedCount, before = m_owed.GetValueOrDefault(feature.FeatureKey);
            if (isSameSave && owed < before && m_lastPaid < Time.Frame - Glance)
                throw Stop($"{feature.FeatureKey} owed {before} rewards, and now {owed} without having paid any");
            m_owed[feature.FeatureKey] = owed;
        }
    }

    /// <summary>One fault is enough: the frames after it, in which a picture is taken, run unwatched.</summary>
    ScriptException Stop(string fault)
    {
        m_session.FrameRan -= Look;
        return m_session.Failure(fault);
    }

    /// <summary>
    /// Screens are kept once they were shown, so the menu's objects, listeners and memory may grow with their number, but with
    /// nothing else.
    /// </summary>
    string? FindLeftovers(UIController hub)
    {
        if (!IsMenuQuiet) return null;
        int screens = Enum.GetValues<ScreenLayer>().Sum(layer => hub.LayerRoot(layer).ChildCount);
        var owners = Scenes.FindComponents<Component>(includeInactive: true).Select(static component => component.Owner);
        var now = (Objects: owners.Distinct().Count(), Listeners: Service.EventManager.Count, Heap: GC.GetTotalMemory(true) >> 20);
        var first = m_atRest.TryGetValue(screens, out var known) ? known : m_atRest[screens] = now;
        return now.Objects > first.Objects + 300 || now.Listeners > first.Listeners + 10 || now.Heap > first.Heap + 12
            ? $"left over: with the same {screens} screens the menu had {first}, and now {now} (heap in MB)"
            : null;
    }

    static string? FindLie()
    {
        int coins = Variable.GetValue<int>("Int_Coin");
        var lives = LifeService.Instance;
        foreach (var view in Shown<CoinView>())
        {
            if (!view.IsCollectAnimating && !Says(view, NumberFormat.Grouped(coins))) return $"a counter doesn't say {coins} coins";
        }

        foreach (var view in Shown<LivesViewButton>())
        {
            if (view.InfinityIcon.ActiveSelf != lives.IsEndless) return "the badge is wrong about endless lives";
            if (!lives.IsEndless && !Says(view, $"{lives.Lives}")) return $"the badge doesn't say {lives.Lives} lives";
        }

        foreach (var view in Shown<BoosterButton>())
        {
            var manager = BoosterManager.Instance;
            int count = manager != null && !manager.IsFree(view.BoosterDef) ? manager.Count(view.BoosterDef) : 0;
            if (count > 0 && !Says(view, $"{count}")) return $"{view.Owner.Name} doesn't say {count}";
        }

        var music = Scenes.FindComponents<AudioSource>().FindAll(static source => source.IsPlaying && source.IgnoresOutput);
        return music.Count > 1 ? "two pieces of music play" : Time.Scale != 1 ? $"time runs at {Time.Scale}" : null;
    }

    static IEnumerable<T> Shown<T>() where T : Component =>
        Scenes.FindComponents<T>().Where(static view => view.IsActiveAndEnabled && OnScreen.IsShown(Rect.Of(view.Owner)!));

    static bool Says(Component view, string text) =>
        view.Owner.GetAllBelow<Text>().Exists(shown => string.Equals(shown.Value, text, StringComparison.Ordinal));
}
