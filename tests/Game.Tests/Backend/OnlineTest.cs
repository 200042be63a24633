using System.Collections.Concurrent;
using System.Diagnostics;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Device;
using Engine.Logging;
using Engine.Loop;
using Foundation.Tests;
using Server;

namespace Game.Tests.Backend;

/// <summary>
/// Base of tests that play against the test server, as one device after the other. Game and server share a clock that moves only
/// while a test waits: quickly through the game's own pauses, and hardly at all while a request is in flight.
/// </summary>
public abstract class OnlineTest : StorageTest
{
    const double Tick = 0.05;
    const double PauseTick = 0.2;
    const double NetworkTick = 0.0001;

    readonly Dictionary<string, MemorySecureStore> m_secrets = [];
    readonly FullLog m_log;
    LifeStore? m_store;

    /// <summary>The fewest busy pool threads seen so far: the test runner occupies some itself.</summary>
    int m_restingWorkers = int.MaxValue;

    protected OnlineTest()
    {
        EngineLog.Handler = m_log = new FullLog(EngineLog.Handler);
        Server = new TestServer(Clock);
        HubUrl = Server.HubUrl;
    }

    protected ManualTimeProvider Clock { get; } = new(new DateTimeOffset(2026, 1, 5, 10, 0, 0, TimeSpan.Zero));

    protected TestServer Server { get; }

    protected string Device { get; private set; } = "first";

    /// <summary>Called on a worker just before a secret is stored under the key.</summary>
    protected Action<string>? StoringSecret { get; set; }

    /// <summary>Where the next start finds the server.</summary>
    protected string HubUrl { get; set; }

    /// <inheritdoc cref="HubUrl"/>
    protected string RelayUrl { get; set; } = "";

    protected static BackendService Backend => BackendService.Instance;

    protected static PlayerSaveService Save => PlayerSaveService.Instance;

    protected static IntVariable Coins => Variable.Get<IntVariable>("Int_Coin");

    protected static IntVariable Level => Variable.Get<IntVariable>("Int_CurrentLevel");

    protected Account Account => Server.Read(state => state.Accounts[Backend.PlayerId]);

    protected int CoinsOnServer => Account.SavedNumber("Int_Coin");

    protected bool IsInSync => Backend.IsSessionSettled && !Backend.Link.IsConnecting && !Save.HasPendingUpdates && !Save.IsResetPending
        && Account.Save?.Timestamp == Save.LocalSaveTimestamp;

    bool IsNetworkAtWork => m_store != null && Backend.Link.IsWaitingForNetwork && !Server.Faults.IsHolding;

    public override void Dispose()
    {
        Kill();
        Server.Dispose();
        base.Dispose();
        var secrets = Server.Read(state => state.Sessions.SelectMany(session => new[] { session.AccessToken, session.RefreshToken })
            .Concat(state.Devices.SelectMany(device => new[] { device.Key, device.Value.Key })).ToList());
        Assert.DoesNotContain(m_log.Lines, line => secrets.Exists(line.Contains));
    }

    /// <summary>Starts the game, killing it first if it is running.</summary>
    protected void Start(string? device = null, params (string Key, string Value)[] settings)
    {
        Kill();
        Device = device ?? Device;
        App.DataFolder = Directory.CreateDirectory(PathOf(Device)).FullName;
        m_secrets.TryAdd(Device, new MemorySecureStore());
        Platform.SecureStore = m_store = new LifeStore(m_secrets[Device], StoringSecret);
        BackendConfig.UseServer(HubUrl, RelayUrl);
        foreach (var (key, value) in settings) Config.Set(key, value, ConfigFlags.DontSave);
        GameTest.StartGame(Clock);
        Backend.Link.TransportRetryDelay = _ => TimeSpan.FromMilliseconds(5);
    }

    protected void StartInSync(string? device = null, params (string Key, string Value)[] settings)
    {
        Start(device, settings);
        Sync();
    }

    /// <summary>Only what the game asked to save survives, and its pending requests never complete.</summary>
    protected void Kill()
    {
        if (m_store == null) return;
        m_store.End();
        m_store = null;
        StartAgain();
    }

    /// <summary>As the test of the same name without a server, which stands after each kill where it stood before the claim.</summary>
    /// <param name="canClaim">The started game knows what it may claim.</param>
    protected void ClaimPaysOnceWheneverKilled(Action claim, Func<bool> canClaim)
    {
        var account = Account;
        var (save, update) = (account.Save, account.LastUpdateId);
        KilledGame.ClaimPaysOnce(claim, state =>
        {
            Kill();
            Server.Change(_ => (account.Save, account.LastUpdateId) = (save, update));
            Directory.Delete(PathOf(Device), recursive: true);
            KilledGame.Restore(state, PathOf(Device));
            StartInSync();
            Until(canClaim);
        });
    }

    /// <summary>Kills the game and clears its secure store.</summary>
    protected void LoseSecrets()
    {
        Kill();
        m_secrets.Remove(Device);
    }

    protected void Sync() => Until(() => IsInSync);

    /// <summary>Long enough for whatever comes late. Its requests are answered meanwhile, however busy the machine is.</summary>
    protected virtual void Rest()
    {
        Sync();
        var end = Clock.GetUtcNow() + TimeSpan.FromSeconds(10);
        Until(() => Clock.GetUtcNow() >= end);
        Sync();
    }

    protected void Until(Func<bool> isDone)
    {
        for (var waited = Stopwatch.StartNew(); !isDone(); Step(IsNetworkAtWork || IsThreadPoolAtWork() ? NetworkTick : PauseTick))
        {
            if (waited.Elapsed > Patience.Limit) Assert.Fail("It never came about:\n" + string.Join('\n', m_log.Lines.TakeLast(40)));
        }
    }

    protected void Await(Task task)
    {
        Until(() => task.IsCompleted);
        task.GetAwaiter().GetResult();
    }

    protected T Await<T>(Task<T> task)
    {
        Await((Task)task);
        return task.Result;
    }

    protected void Step(double seconds = Tick)
    {
        Clock.Advance(TimeSpan.FromSeconds(seconds));
        FrameLoop.RunFrame(seconds);
        Thread.Sleep(1);
    }

    protected bool Logged(string text) => m_log.Lines.Any(line => line.Contains(text));

    protected int LinesWith(string text) => m_log.Lines.Count(line => line.Contains(text));

    protected int CallsOf(string name) => Server.Calls.Count(call => call == name);

    /// <summary>Covers the work between two requests, such as building a hub or posting a response to the main thread.</summary>
    bool IsThreadPoolAtWork()
    {
        bool isQueued = ThreadPool.PendingWorkItemCount > 0;
        ThreadPool.GetMaxThreads(out int workers, out _);
        ThreadPool.GetAvailableThreads(out int idleWorkers, out _);
        m_restingWorkers = Math.Min(m_restingWorkers, workers - idleWorkers);
        return isQueued || workers - idleWorkers > m_restingWorkers;
    }

    /// <summary>Keeps every line. Warnings are expected with a bad network; errors fail the test.</summary>
    sealed class FullLog(ILogHandler inner) : ILogHandler
    {
        public ConcurrentQueue<string> Lines { get; } = [];

        public void Write(LogType type, EngineObject? context, string text)
        {
            Lines.Enqueue(text);
            if (type is not (LogType.Log or LogType.Warning)) inner.Write(type, context, text);
        }

        public void WriteException(Exception exception, EngineObject? context)
        {
            Lines.Enqueue(exception.ToString());
            inner.WriteException(exception, context);
        }
    }

    /// <summary>The store of one run of the game: after a kill, writes from its leftover workers are ignored.</summary>
    sealed class LifeStore(ISecureStore store, Action<string>? storing) : ISecureStore
    {
        readonly Lock m_lock = new();
        bool m_hasEnded;

        public void End()
        {
            lock (m_lock) m_hasEnded = true;
        }

        public string? Get(string key) => store.Get(key);

        public bool Set(string key, string value)
        {
            storing?.Invoke(key);
            lock (m_lock) return !m_hasEnded && store.Set(key, value);
        }

        public bool Delete(string key)
        {
            lock (m_lock) return !m_hasEnded && store.Delete(key);
        }
    }
}
