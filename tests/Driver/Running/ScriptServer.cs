using Core.Gameplay;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Support;
using Engine.Loop;
using Server;
using ZarederIdeve.Contracts.Communication;

namespace Driver;

/// <summary>
/// The test server of a script. It runs in the process of each life, on the script's clock, and hands its state on to the next.
/// </summary>
static class ScriptServer
{
    const string StateNote = "server";

    const double SyncSeconds = 300;

    /// <summary>Two, since the first attempt may have begun while the server was still down.</summary>
    const int TransportTriesPerFrame = 2;

    static TestServer? s_server;

    /// <summary>Since the end of the last frame; counted on the hub client's threads.</summary>
    static int s_failedTransportTries;

    public static TestServer Running => s_server ?? throw new ScriptException("\"server start\" has to come first.");

    static BackendService? Backend => BackendService.HasInstance ? BackendService.Instance : null;

    public static TestServer Start(Session session)
    {
        if (s_server != null) return s_server;
        if (session.IsRunning) throw new ScriptException("the game reads the server's address when it starts.");
        var notes = session.Progress.Notes;
        var server = s_server = new TestServer(
            session.Clock, notes.TryGetValue(StateNote, out string? json) ? ServerState.FromJson(json) : null);
        KeepClockRight(session);
        session.Options.AddRange(["--server", server.HubUrl]);
        session.ServicesStarted += () => Backend!.Link.TransportRetryDelay = OnTransportLost;
        session.Ending += () => notes[StateNote] = server.Read(state => state.ToJson());
        session.BackgroundWork.Add(IsNetworkAtWork);
        FrameLoop.Add(FrameStep.FrameEnd, 0, OnFrameEnd);
        return server;
    }

    /// <summary>Only the player's machine has a wrong clock.</summary>
    public static void KeepClockRight(Session session) => s_server?.ClockOffset = -session.Progress.ClockError;

    /// <summary>Returns when the game has noticed.</summary>
    public static void Stop(Session session)
    {
        Running.GoAway();
        if (session.IsRunning) session.BackgroundWork.Finish(() => Backend!.IsConnected);
    }

    /// <summary>Breaks the connections. The game can't connect again before it has noticed.</summary>
    public static void Cut(Session session)
    {
        bool wasAway = Running.Faults.IsAway;
        Stop(session);
        if (!wasAway) Running.ComeBack();
    }

    public static void Sync(Session session)
    {
        var server = Running;
        session.RunUntil(() => IsInSync(server), SyncSeconds);
    }

    /// <summary>Returns when a connected game has processed the push.</summary>
    public static void Push(Session session, Func<IGameHubClient, Task> push)
    {
        Task.Run(() => push(Running.Push)).Wait();
        if (!session.IsRunning || !Backend!.IsConnected) return;
        // The response follows the push on the same connection, so by then the push has reached the main thread.
        var answer = Backend.GetBakedDataAsync("", 0);
        session.RunUntil(() => answer.IsCompleted, SyncSeconds);
        session.RunFrames(2);
    }

    static bool IsInSync(TestServer server) => FindUnsynced(server) == null;

    /// <summary>Null when game and server agree.</summary>
    public static string? FindUnsynced(TestServer server)
    {
        var save = PlayerSaveService.Instance;
        return !Backend!.IsSessionSettled ? "nobody is signed in"
            : Backend.Link.IsConnecting ? "the game is connecting"
            : RemoteLevels.IsUpdating ? "levels are being downloaded"
            : save.HasPendingUpdates ? "the save has changes to upload"
            : save.IsResetPending ? "another save is to be loaded"
            : Backend.RemoteConfig.Version != server.Read(state => state.RemoteConfig().Version) ? "the settings are old"
            : null;
    }

    static TimeSpan OnTransportLost(long failedTries)
    {
        if (failedTries > 0) Interlocked.Increment(ref s_failedTransportTries);
        return TimeSpan.FromMilliseconds(20);
    }

    /// <summary>No game time passes during a call, a login or a connection attempt, however long it really takes.</summary>
    static bool IsNetworkAtWork()
    {
        if (Backend == null || !App.IsPlaying || Running.Faults.IsHolding) return false;
        if (Backend.Link.IsWaitingForAnswer) return true;
        bool isRegaining = Backend.Link.IsRegainingTransport && !Running.Faults.IsAway
            && s_failedTransportTries < TransportTriesPerFrame;
        if (!isRegaining && !Backend.Link.IsWaitingForNetwork) return false;
        // A connection attempt gets its token from the main thread.
        MainThread.RunPostedWork();
        return true;
    }

    static void OnFrameEnd()
    {
        s_failedTransportTries = 0;
        // Downloads and uploads need frames to progress, so those frames run in real time; a script gives them minutes.
        if (!App.IsPlaying || Running.Faults.IsHolding) return;
        if (RemoteLevels.IsUpdating || BugReportUtility.IsSending) Thread.Sleep(TimeSpan.FromSeconds(Session.FrameSeconds));
    }
}
