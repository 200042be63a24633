using Core;
using Core.Boosters;
using Core.LiveOps;
using Core.Lives;
using Core.Options.UI;
using Core.Texts;
using Core.UI;
using Desktop.Ads;
using Desktop.Store;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using Engine.Audio;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;
using Foundation;
using Foundation.Timing;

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

    /// <summary>In seconds: a turn of the wheel takes 14, and as many can be due.</summary>
    const double LongestShow = 200;

    static Watcher? s_current;

    readonly Session m_session;
    readonly Dictionary<string, (int Since, int Last)> m_faults = [];
    readonly Dictionary<string, int> m_owed = [];
    readonly Dictionary<int, Stock> m_atRest = [];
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

    /// <summary>The player waits for something, such as another account's save.</summary>
    static bool IsCovered(UIController hub) =>
        LoadingScreen.IsVisible || hub.FullScreenProgress.IsShown || hub.PurchaseProgress.IsShown;

    [Command("watch", "from here on fails when something stays held, or a reward that was owed is gone without having been paid")]
    public static void Watch(Session session) => s_current ??= new Watcher(session);

    [Command("rest", "touches nothing for some seconds; then all that is shown must be true")]
    static void Rest(Session session)
    {
        StoreCommands.Store.RestoreTransactions(static _ => { });
        session.RunSeconds(LongestUnrest);
        if (IsAdShown || (Hub != null && IsCovered(Hub))) return;
        OutputCommands.Check(session);
        if (Hub == null) return;
        if ((FindLie() ?? FindUndelivered() ?? s_current?.FindLeftovers(Hub)) is { } fault) throw session.Failure(fault);

        // An account that is changed brings coins which this device hasn't seen.
        if (!BackendService.Instance.IsConfigured) Ledger.Balance(session);
    }

    void Look()
    {
        if (Time.Frame % Glance != 0) return;
        foreach (var (fault, isSo, seconds) in LevelWatch.Look()) Endure(fault, isSo, seconds, Glance);
        if (Hub == null) return;
        LookForHolds(Hub);
        LookAtProgress();
    }

    void LookForHolds(UIController hub)
    {
        var queue = MainSequenceService.Instance;
        bool isQuiet = IsMenuQuiet, isAd = IsAdShown;
        bool isCovered = IsCovered(hub);
        var counter = CoinView.Seen;
        Hold("the coin counter", isQuiet && counter != null && counter.IsCollectAnimating, 4);
        Hold("a part of the coins", isQuiet && CoinView.LeftOut > 0, 10);
        Hold("the lives badge", isQuiet && Scenes.FindComponents<LivesViewButton>().Exists(static badge => badge.UpdatesHeld), 4);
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

        // Time stands still behind a login's window.
        foreach (var popup in Scenes.FindComponents<Popup>())
            Hold($"{popup.Owner.Name} while it closes", popup.IsOpen && popup.IsClosing && Time.Scale > 0, 5, Glance);
        if (Time.Frame % Gaze != 0 || isAd || isCovered || Person.CanShoot) return;
        var choices = Choice.OnOffer();
        Hold("every button", choices.Count == 0, LongestShow);
        if (!isQuiet) return;
        Hold("the way to a level", !choices.Exists(static choice => choice.Target.Get<LevelStartButton>() != null), 6);
        if (FindLie() is { } lie) Endure(lie, true, 4);
    }

    /// <summary>Fails when something has been held for too long.</summary>
    /// <inheritdoc cref="Endure"/>
    void Hold(string what, bool isHeld, double seconds, int interval = Gaze) =>
        Endure($"stuck: {what} is held", isHeld, seconds, interval);

    /// <summary>Fails when it has been so for too long.</summary>
    /// <param name="interval">How many frames there are at most between two looks.</param>
    void Endure(string fault, bool isSo, double seconds, int interval = Gaze)
    {
        if (!isSo) return;

        // Not seen at the last look: it was over meanwhile, or was another object of the name.
        if (!m_faults.TryGetValue(fault, out var seen) || Time.Frame - seen.Last > interval) seen.Since = Time.Frame;
        m_faults[fault] = (seen.Since, Time.Frame);
        if (Time.Frame - seen.Since > Session.FramesIn(seconds)) throw Stop($"{fault} for over {seconds} seconds");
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
        s_current = null;
        return m_session.Failure(fault);
    }

    /// <summary>
    /// Screens are kept once they were shown, so the menu's objects, listeners and memory may grow with their number, but hardly
    /// with anything else. The lists in them are filled later: that of the league alone has two hundred objects.
    /// </summary>
    string? FindLeftovers(UIController hub)
    {
        if (!IsMenuQuiet) return null;
        int screens = Enum.GetValues<ScreenLayer>().Sum(layer => hub.LayerRoot(layer).ChildCount);
        var now = Stock.Take();
        var first = m_atRest.TryGetValue(screens, out var known) ? known : m_atRest[screens] = now;
        if (now.Objects <= first.Objects + 800 && now.Listeners <= first.Listeners + 10 && now.Heap <= first.Heap + 12) return null;
        return $"left over: with the same {screens} screens the menu had {first}, and now {now}; most are in {now.GrownSince(first)}";
    }

    static string? FindLie()
    {
        int coins = Variable.GetValue<int>("Int_Coin");
        var lives = LifeService.Instance;
        foreach (var view in Shown<CoinView>())
        {
            int shown = Math.Max(0, coins - CoinView.LeftOut);
            if (!view.IsCollectAnimating && !Says(view, NumberFormat.Grouped(shown))) return $"a counter doesn't say {shown} coins";
        }

        // A heart that flies to the badge holds its number.
        foreach (var view in Shown<LivesViewButton>().Where(static view => !view.UpdatesHeld))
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

    /// <summary>The store has been asked for whatever was paid.</summary>
    static string? FindUndelivered()
    {
        var store = StoreCommands.Store;
        if (!IAPService.Instance.IsInitialized || IAPService.DeliveryBlocked) return null;
        if (store.Behaviour is StoreBehaviour.Late or StoreBehaviour.Never) return null;
        return store.Receipts.All.FirstOrDefault(static receipt => !receipt.IsFinished) is { } receipt
            ? $"{receipt.ProductId} was paid, and has not arrived" : null;
    }

    static IEnumerable<T> Shown<T>() where T : Component =>
        Scenes.FindComponents<T>().Where(static view => view.IsActiveAndEnabled && OnScreen.IsShown(Rect.Of(view.Owner)!));

    static bool Says(Component view, string text) =>
        view.Owner.GetAllBelow<Text>().Exists(shown => string.Equals(shown.Value, text, StringComparison.Ordinal));

    /// <summary>What the menu holds.</summary>
    sealed record Stock(int Objects, int Listeners, long Heap, Dictionary<string, int> Parts)
    {
        public static Stock Take()
        {
            // Commands of the driver open the options panel.
            var objects = Scenes.FindComponents<Component>(includeInactive: true).Select(static component => component.Owner).Distinct()
                .Where(static owner => owner.GetAbove<OptionsPanel>(includeInactive: true) == null).ToArray();
            return new Stock(objects.Length, Service.EventManager.Count, GC.GetTotalMemory(true) >> 20,
                objects.CountBy(PartOf).ToDictionary());
        }

        public override string ToString() => $"{Objects} objects, {Listeners} listeners and {Heap} MB";

        public string GrownSince(Stock first) => string.Join(", ",
            Parts.Select(part => (part.Key, Count: part.Value - first.Parts.GetValueOrDefault(part.Key)))
                .OrderByDescending(static part => part.Count).Take(4));

        /// <summary>Names the screen, or whatever else in the scene, that the object is a part of.</summary>
        static string PartOf(SceneObject o)
        {
            int depth = 0;
            for (var above = o; above != null; above = above.Parent) depth++;
            for (; depth > 4; depth--) o = o.Parent!;
            return o.Name;
        }
    }
}
