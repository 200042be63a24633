using System.Numerics;
using Core;
using Core.LiveOps;
using Core.UI;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;

namespace Driver;

/// <summary>A monkey tester: gives random input, to find states in which the game gets stuck.</summary>
sealed class Wanderer(Session session, int seed)
{
    /// <summary>Timeout in game seconds: how long input may be blocked, or a flow may run without showing anything.</summary>
    const double LongestHold = 30;

    /// <summary>In seconds: the interval between attempts to reach a level, and the timeout for one.</summary>
    const double Stroll = 180, LongestWay = 300;

    static readonly string[] s_sizes = ["540x960", "1080x1920", "1600x900", "400x1000", "800x800"];

    readonly Rng m_random = new((ulong)seed);
    readonly Dictionary<string, int> m_heldSince = [];

    [Command("wander SEED MINUTES", "taps, drags, resizes, loses focus and lets time jump at random; fails when it is stuck")]
    public static void Wander(Session session, int seed, float minutes) => new Wanderer(session, seed).Run(minutes);

    void Run(float minutes)
    {
        int lastFrame = Time.Frame + Session.FramesIn(minutes * 60);
        string size = session.Progress.Size;
        while (Time.Frame < lastFrame)
        {
            for (int end = Math.Min(Time.Frame + Session.FramesIn(Stroll), lastFrame); Time.Frame < end; WatchHolds()) DoAnything();
            session.Resize(size);
            FindALevel();
        }
    }

    public void DoAnything()
    {
        switch (m_random.Range(0, 100))
        {
            case < 45 when Choice.OnOffer() is { Count: > 0 } choices:
                // In a level, nearly every button leaves it, so tap them rarely.
                if (!Person.CanShoot || m_random.Value < 0.15f)
                    InputCommands.Tap(session, choices[m_random.Range(0, choices.Count)].Place);
                break;
            case < 50 when Person.CanShoot:
                var player = new LevelPlayer(seed: Time.Frame);
                for (int end = Time.Frame + Session.FramesIn(10); Time.Frame < end || player.IsTouching; session.RunFrame())
                    player.Play();
                break;
            case < 80: InputCommands.Tap(session, AnyPlace()); break;
            case < 90: InputCommands.Drag(session, AnyPlace(), AnyPlace(), m_random.Range(0.05f, 0.6f)); break;
            case < 92: session.Resize(s_sizes[m_random.Range(0, s_sizes.Length)]); break;
            case < 95: BeAway(TimeSpan.FromMinutes(MathF.Pow(3000, m_random.Value))); break;
            case < 96: session.Clock.WallClockOffset += TimeSpan.FromMinutes(m_random.Range(-120, 120)); break;
        }

        // Mostly short waits, so that taps hit screens that are still animating in or out.
        session.RunFrames(1 + (int)(90 * MathF.Pow(m_random.Value, 3)));
    }

    void BeAway(TimeSpan time)
    {
        App.SetFocus(false);
        session.RunFrames(2);
        session.Clock.Advance(time);
        App.SetFocus(true);
    }

    void FindALevel()
    {
        var person = new Person(session) { IsCurious = false };
        for (int end = Time.Frame + Session.FramesIn(LongestWay); !Person.CanShoot; WatchHolds())
        {
            if (Time.Frame > end) throw session.Failure("stuck: no way leads to a level");
            person.Step();
        }
    }

    void WatchHolds()
    {
        var hub = UIController.Instance;
        if (hub == null) return;
        var flow = MainSequenceService.Instance.ExecutingSequence;
        bool isCovered = LoadingScreen.IsVisible || hub.FullScreenProgress.IsShown || UIInputBlocker.Instance.IsBlocked;
        Watch("a cover or blocked input stays", isCovered && Choice.OnOffer().Count == 0);
        Watch("a flow of the menu outlives its screen", flow != null && !hub.IsAnyBlockingUIShown && !isCovered);
    }

    void Watch(string fault, bool isSo)
    {
        if (!isSo) m_heldSince.Remove(fault);
        else if (!m_heldSince.TryAdd(fault, Time.Frame) && Time.Frame - m_heldSince[fault] > Session.FramesIn(LongestHold))
            throw session.Failure("stuck: " + fault);
    }

    Vector2 AnyPlace() => new Vector2(m_random.Value, m_random.Value) * Screen.Size;
}
