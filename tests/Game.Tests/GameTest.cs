using Desktop.Store;
using DorvoBrumo.IAP;
using Engine.Audio;
using Engine.Content;
using Engine.Device;
using Engine.Drawing;
using Engine.Localization;
using Engine.Loop;
using Engine.UI;
using Foundation.Tests;

namespace Game.Tests;

/// <summary>Base of tests with the game's own services and content, on a clock of their own and a fresh data folder.</summary>
public abstract class GameTest : StorageTest
{
    /// <summary>Until the services have been created late and updated once.</summary>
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
        GameModule.Connect();
        RunFrames(StartFrames);
    }

    /// <summary>Only what the game asked to save is left.</summary>
    protected void KillAndStart()
    {
        GlobalSave.CurrentFile.WaitForPendingSave();
        StartAgain();
        StartGame(m_clock);
    }

    /// <summary>
    /// The player closes the window and comes back later; earlier, if the clock of the machine is set back meanwhile.
    /// </summary>
    protected void QuitAndStart(TimeSpan away = default)
    {
        App.Shutdown();
        MoveClock(away);
        KillAndStart();
    }

    /// <summary>Time goes by, and the services notice.</summary>
    protected void Pass(TimeSpan time)
    {
        MoveClock(time);
        RunFrames(1, 1.1);
    }

    /// <summary>Until the store has been asked for the purchase that was just started, and has answered.</summary>
    protected void WaitForStore()
    {
        MoveClock(TimeSpan.FromSeconds(IAPService.StoreCallDelaySeconds + 0.1));
        RunFrames(3);
    }

    protected void MoveClock(TimeSpan time)
    {
        if (time > TimeSpan.Zero) m_clock.Advance(time);
        else m_clock.WallClockOffset += time;
    }
}
