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

    /// <summary>Of the game's time, most of which passes as fast as the real one while a dial is on its way.</summary>
    const double SyncSeconds = 300;

    static TestServer? s_server;

    public static TestServer Running => s_server ?? throw new ScriptException("\"server start\" has to come first.");

    static BackendService? Backend => BackendService.HasInstance ? BackendService.Instance : null;

    public static TestServer Start(Session session)
    {
        if (s_server != null) return s_server;
        if (session.IsRunning) throw new ScriptException("the game reads the server's address when it starts.");
        var notes = session.Progress.Notes;
        var server = s_server = new TestServer(
            session.Clock, notes.TryGetValue(StateNote, out string? json) ? ServerState.FromJson(json) : null);
        session.Options.AddRange(["--server", server.HubUrl]);
        session.Started += () => Backend!.TransportRetryDelay = _ => TimeSpan.FromMilliseconds(20);
        session.Ending += () => notes[StateNote] = server.Read(state => state.ToJson());
        session.BackgroundWork.Add(() => Backend != null && Backend.IsWaitingForAnswer && !server.Faults.IsHolding);
        FrameLoop.Add(FrameStep.FrameEnd, 0, KeepPaceWithNetwork);
        return server;
    }

    public static void Sync(Session session)
    {
        var server = Running;
        session.RunUntil(() => IsInSync(server), SyncSeconds);
    }

    /// <summary>Returns when a connected game has taken it in.</summary>
    public static void Push(Session session, Func<IGameHubClient, Task> push)
    {
        Task.Run(() => push(Running.Push)).Wait();
        if (!session.IsRunning || !Backend!.IsConnected) return;
        // An answer comes behind it on the same line, and the push is handed to the game's thread meanwhile.
        var answer = Backend.GetBakedDataAsync("", 0);
        session.RunUntil(() => answer.IsCompleted, SyncSeconds);
        session.RunFrames(2);
    }

    static bool IsInSync(TestServer server)
    {
        var save = PlayerSaveService.Instance;
        return Backend!.IsSessionSettled && !Backend.IsConnecting && !RemoteLevels.IsUpdating
            && !save.HasPendingUpdates && !save.IsResetPending
            && Backend.RemoteConfig.Version == server.Read(state => state.RemoteConfig().Version);
    }

    /// <summary>
    /// A dial or a download needs frames to go on, and their time limits must not run out faster than in real life.
    /// </summary>
    static void KeepPaceWithNetwork()
    {
        if (Backend == null || !App.IsPlaying || Running.Faults.IsAway || Running.Faults.IsHolding) return;
        if (!Backend.IsConnected || RemoteLevels.IsUpdating || BugReportUtility.IsSending)
            Thread.Sleep(TimeSpan.FromSeconds(Session.FrameSeconds));
    }
}
