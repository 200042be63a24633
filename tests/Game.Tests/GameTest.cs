using Core.Economy;
using Core.Gameplay;
using Core.LiveOps;
using Core.Lives;
using Core.Shop.Data;
using Desktop.Store;
using DorvoBrumo.Backend.Auth;
using DorvoBrumo.IAP;
using Engine.Audio;
using Engine.Content;
using Engine.Device;
using Engine.Drawing;
using Engine.Languages;
using Engine.Loop;
using Engine.UI;
using Foundation.Tests;

namespace Game.Tests;

/// <summary>Base of tests with the game's own services and content, on a clock of their own and a fresh data folder.</summary>
public abstract class GameTest : StorageTest
{
    /// <summary>Enough frames for the services' late creation and their first update.</summary>
    const int StartFrames = 8;

    readonly ManualTimeProvider m_clock = new(new DateTimeOffset(2026, 1, 5, 10, 0, 0, TimeSpan.Zero));

    protected GameTest() => StartGame(m_clock);

    /// <summary>Accepts every purchase, unless its behaviour is changed.</summary>
    protected static StandInStore Store => (StandInStore)IAPService.Store!;

    /// <summary>Starts the game as the program does, without a window.</summary>
    internal static void StartGame(TimeProvider clock)
    {
        MainThread.Claim();
        Time.Provider = clock;
        App.ContentFolder = ShippedContent.Folder;
        Preferences.Open(Path.Combine(App.DataFolder, "preferences.json"));
        DrawingModule.Connect();
        ContentModule.Connect();
        Canvases.Connect();
        AudioMixer.Connect(openDevice: false);
        Localization.Initialize();
        SentEvents.Listen();
        IAPService.Store = new StandInStore(App.DataFolder) { Behaviour = StoreBehaviour.Accept };
        EventsModule.Connect();
        GameModule.Connect();
        GameModule.StartServices();
        RunFrames(StartFrames);
    }

    /// <summary>As events see a new launch. To restart the whole game for each of many days would take a minute.</summary>
    protected static void BeginLaunch() => typeof(MainSequenceService).GetProperty(nameof(MainSequenceService.Phase))!
        .SetValue(MainSequenceService.Instance, MainSequencePhase.Initial);

    /// <summary>Kills and restarts the game; only what it asked to save survives.</summary>
    protected void KillAndStart()
    {
        StartAgain();
        StartGame(m_clock);
        AwaitDelivery();
    }

    /// <summary>
    /// Quits and restarts the game after the given time, which is negative if the machine's clock was set back.
    /// </summary>
    protected void QuitAndStart(TimeSpan away = default)
    {
        App.Shutdown();
        MoveClock(away);
        KillAndStart();
    }

    /// <inheritdoc cref="KilledGame.ArrivesOnce"/>
    protected void ArrivesOnceWheneverKilled(Action getIt, Func<string> describe) =>
        StartOften(startOn => KilledGame.ArrivesOnce(getIt, describe, startOn));

    /// <inheritdoc cref="KilledGame.ClaimPaysOnce"/>
    protected void ClaimPaysOnceWheneverKilled(Action claim) =>
        StartOften(startOn => KilledGame.ClaimPaysOnce(claim, startOn));

    /// <summary>All that the economy counts, and the lives.</summary>
    internal static string Possessions() => string.Join(", ",
        Enum.GetValues<GameResourceType>().Select(type => (type, amount: EconomyService.Instance.GetBalance(type)))
            .Where(static entry => entry.amount != 0).Select(static entry => $"{entry.amount} {entry.type}")
            .Append($"{LifeService.Instance.Lives} lives"));

    /// <summary>As if another account had been signed in to. The progress stays.</summary>
    protected static void PlayAs(string account)
    {
        BackendAuth.PublishIdentity(account);
        GlobalSave.SaveToDisk();
    }

    /// <summary>Advances the clock and lets the services notice.</summary>
    protected void Pass(TimeSpan time)
    {
        MoveClock(time);
        RunFrames(1, 1.1);
    }

    /// <summary>Runs until the store has received and answered the purchase that was just started.</summary>
    protected void WaitForStore()
    {
        MoveClock(TimeSpan.FromSeconds(IAPService.StoreCallDelaySeconds + 0.1));
        AwaitDelivery();
    }

    /// <summary>Runs until the store has spoken, and until what was paid is on the disk.</summary>
    protected static void AwaitDelivery()
    {
        RunFrames(3);
        GlobalSave.CurrentFile.WaitForPendingSave();
        RunFrames(2);
    }

    /// <summary>Wins a level as if it had been played.</summary>
    protected static LevelWin WinLevel(int level, LevelDifficulty difficulty = LevelDifficulty.Normal, bool isFirstTry = false)
    {
        var win = new LevelWin
        {
            Level = level,
            Difficulty = difficulty,
            IsFirstTry = isFirstTry,
            AttemptId = GrantIds.New(),
            Config = Assets.Load<LevelRewardConfig>("LevelRewardConfig"),
        };
        win.Record();
        return win;
    }

    /// <summary>Lets time pass; a negative one sets the machine's clock back.</summary>
    protected void MoveClock(TimeSpan time)
    {
        if (time > TimeSpan.Zero) m_clock.Advance(time);
        else m_clock.WallClockOffset += time;
    }

    void StartOften(Action<Action<Dictionary<string, byte[]>>> test)
    {
        string folder = App.DataFolder;
        int starts = 0;
        test(state =>
        {
            StartAgain();
            KilledGame.Restore(state, PathOf($"killed/{++starts}"));
            StartGame(m_clock);
            for (int second = 0; second < 3; second++) RunFrames(2, 1.1);
            AwaitDelivery();
        });
        App.DataFolder = folder;
        TakeProblems();
    }
}
