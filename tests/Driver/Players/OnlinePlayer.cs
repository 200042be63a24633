using Core;
using Core.Shop;
using Desktop.Store;
using DorvoBrumo.IAP;
using DorvoBrumo.Social;
using Engine.Loop;
using Engine.Maths;
using Server;

namespace Driver;

/// <summary>
/// Wanders about, buys, signs in and out, and has a bad network, a moody store and events that are switched off.
/// </summary>
sealed class OnlinePlayer(Session session, Steps steps, int seed)
{
    /// <summary>In seconds.</summary>
    const double LongestSettling = 900, ShortestRest = 20, StoreReminder = 10;

    /// <summary>In frames.</summary>
    const int RestInterval = 3600;

    static readonly string[] s_calls =
    [
        "UpdatePlayerSave", "GetPlayer", "GetPlayerSave", "SaveIAPRecords", "GetIAPRecords", "AcceptOffer", "SocialSignIn",
        "SignOutProvider", "ResumeAccountSwitch", "AckAccountSwitch", "GetAuthSession", "ClaimPhone", "/auth/refresh", "/auth/device",
    ];
    static readonly string[] s_moods = ["ask", "accept", "refuse", "defer", "late", "twice", "never"];

    readonly Rng m_random = new((ulong)seed);
    readonly Wanderer m_wanderer = new(session, steps, seed);

    static StandInStore Store => StoreCommands.Store;

    static TestServer Server => ScriptServer.Running;

    /// <summary>Null when all is at rest.</summary>
    static string? Unrest =>
        ScriptServer.FindUnsynced(Server)
        ?? (Store.Receipts.All.Any(static receipt => !receipt.IsFinished) ? "a receipt is unfinished" : null)
        ?? (IAPService.Instance.HasPendingUploads ? "purchases wait to be uploaded" : null)
        ?? (IAPService.Instance.IsPurchaseInFlight ? "a purchase is in flight" : null)
        ?? (SocialLoginService.Instance.IsBusy ? "a sign-in is under way" : null);

    /// <summary>A switch between accounts was cut short. The next start finishes it.</summary>
    static bool MustRestart => UIController.FindSlot(static hub => hub.RestartUI)?.IsShown == true;

    [Command("wander online SEED MINUTES", "as \"wander\", but signs in and out, the server fails, and events are switched off")]
    static void Wander(Session session, int seed, float minutes)
    {
        var steps = new Steps(session);
        var player = new OnlinePlayer(session, steps, seed);
        steps.Play($"watch");
        int rest = Time.Frame + RestInterval;
        for (int end = Time.Frame + Session.FramesIn(minutes * 60); Time.Frame < end && !MustRestart;)
        {
            player.DoAnything();
            AccountLedger.CheckDevice(session);
            if (Time.Frame < rest || MustRestart) continue;
            steps.Play($"rest");
            rest = Time.Frame + RestInterval;
        }
    }

    [Command("settle", "mends server and store, and plays until all is at rest; then all accounts must have their coins and levels")]
    static void Settle(Session session)
    {
        Server.Faults.Clear();
        Store.Behaviour = StoreBehaviour.Accept;
        Store.ApproveDeferred();
        var (person, steps) = (new Person(session) { IsCurious = false, StaysInTheMenu = true }, new Steps(session));
        int start = Time.Frame, reminder = start, restUntil = start + Session.FramesIn(ShortestRest);
        while (Time.Frame < restUntil && !MustRestart)
        {
            if (Unrest is { } unrest)
            {
                restUntil = Time.Frame + Session.FramesIn(ShortestRest);
                if (Time.Frame > start + Session.FramesIn(LongestSettling)) throw session.Failure($"it never comes to rest: {unrest}");
            }

            if (Time.Frame >= reminder)
            {
                Store.RestoreTransactions(static _ => { });
                reminder = Time.Frame + Session.FramesIn(StoreReminder);
            }

            // Another account's game comes only to the menu, so the player ends the level and stays there.
            if (Person.CanShoot) steps.Play($"option Win_Level");
            person.Step();
        }

        if (MustRestart) return;
        AccountLedger.CheckDevice(session);
        AccountLedger.CheckServer(session);
        AccountLedger.CheckPurchases(session);
    }

    void DoAnything()
    {
        // What changes while the player pays is the hardest to get right.
        if (IAPService.Instance.IsPurchaseInFlight && m_random.Below(8) == 0) SwitchFeature();
        switch (m_random.Range(0, 100))
        {
            case < 5:
                steps.Play($"store {m_random.Any(s_moods)}");
                steps.Play($"store begin {m_random.Any(AccountLedger.Products)}");
                break;
            case < 7: steps.Play($"store {m_random.Any(["approve", "decline"])}"); break;
            case < 11: steps.Play($"sign {m_random.Any([SocialCredentialType.Google, SocialCredentialType.Facebook])}"); break;
            case < 15 when Person.CanShoot: steps.Play($"option Win_Level"); break;
            case < 21: SpoilNetwork(); break;
            case < 25: steps.Play($"server mend"); break;
            case < 27: SwitchFeature(); break;
            default: m_wanderer.DoAnything(); break;
        }
    }

    void SpoilNetwork()
    {
        switch (m_random.Range(0, 8))
        {
            case < 3: steps.Play($"server drop {m_random.Any(s_calls)}"); break;
            case 3: steps.Play($"server delay {m_random.Range(1, 20)}s"); break;
            case 4: steps.Play($"server leave after {m_random.Any(s_calls)}"); break;
            case 5: steps.Play($"server cut"); break;
            case 6: steps.Play($"server stop"); break;
            case 7: steps.Play($"server refuse tokens"); break;
        }
    }

    void SwitchFeature()
    {
        var switches = FeatureCommands.FindSwitches().Values.Where(static feature => feature.Key.EndsWith("_enabled"));
        var (key, off) = m_random.Any(switches.ToArray());
        if (m_random.Below(3) == 0) steps.Play($"server set {key} {off}");
        else steps.Play($"server unset {key}");
    }
}
