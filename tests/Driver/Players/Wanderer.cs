using System.Numerics;
using Core.Gameplay;
using Desktop.Store;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;

namespace Driver;

/// <summary>
/// An impatient player: taps whatever is there before it has come to rest, often twice, and lets the window, the store and the time
/// do the same. A <see cref="Watcher"/> looks on.
/// </summary>
sealed class Wanderer(Session session, Steps steps, int seed)
{
    static readonly string[] s_sizes = ["540x960", "1080x1920", "1600x900", "400x1000", "800x800", "1920x820"];
    static readonly string[] s_films = ["play", "instant", "no fill", "fail"];
    static readonly StoreBehaviour[] s_moods =
    [
        StoreBehaviour.Accept, StoreBehaviour.Refuse, StoreBehaviour.Defer, StoreBehaviour.Late, StoreBehaviour.Twice,
        StoreBehaviour.Never,
    ];
    static readonly Key[] s_keys = [Key.Escape, Key.Escape, Key.Space, Key.Enter, Key.Backspace, Key.Left];

    readonly Rng m_random = new((ulong)seed);
    AttemptState m_state;

    /// <summary>Until that frame it taps as fast as it can: a level has just been won, lost or begun.</summary>
    int m_hurriedUntil;

    bool IsHurried => Time.Frame < m_hurriedUntil;

    [Command("wander SEED MINUTES",
        "taps, drags, buys, resizes, looks away and lets time jump at random; fails for what a watchful player would notice")]
    public static void Wander(Session session, int seed, float minutes)
    {
        var steps = new Steps(session);
        var wanderer = new Wanderer(session, steps, seed);
        steps.Play($"watch");
        for (int end = Time.Frame + Session.FramesIn(minutes * 60); Time.Frame < end;) wanderer.Stroll();
    }

    /// <summary>A minute or so of play, a rest, and now and then the way back to a level.</summary>
    public void Stroll()
    {
        string size = session.Progress.Size;
        for (int end = Time.Frame + Session.FramesIn(m_random.Range(20f, 90f)); Time.Frame < end;) DoAnything();
        steps.Play($"size {size}");
        if (m_random.Chance(0.4f))
        {
            steps.Play($"find level");
            steps.Play($"leave for menu");
        }

        steps.Play($"rest");
        if (m_random.Chance(0.5f)) steps.Play($"find level");
    }

    public void DoAnything()
    {
        if (LevelCommands.State != m_state)
        {
            m_state = LevelCommands.State;
            if (m_state != AttemptState.Playing && m_random.Chance(0.5f))
                m_hurriedUntil = Time.Frame + Session.FramesIn(m_random.Range(1f, 8f));
        }

        if (Person.CanShoot && !IsHurried && m_random.Chance(0.4f)) PlayLevel();
        else Fidget();
        float wait = m_random.Value;
        steps.Wait(1 + (int)(IsHurried ? 12 * wait : 150 * MathF.Pow(wait, 4)));
    }

    void PlayLevel()
    {
        switch (m_random.Range(0, 10))
        {
            case < 6: steps.Play($"shoot {m_random.Range(2, 15)} {Time.Frame}"); break;
            case < 9: steps.Play($"win after {m_random.Range(0.3f, 3f):0.##}"); break;
            default: steps.Play($"option Fail_Level"); break;
        }
    }

    void Fidget()
    {
        switch (m_random.Range(0, IsHurried ? 75 : 100))
        {
            case < 45: Tap(AnyTarget()); break;
            case < 55: TapTwo(AnyTarget(), AnyTarget()); break;
            case < 65: TapAgainAndAgain(); break;
            case < 75: Tap(AnyPlace()); break;
            case < 82: Drag(); break;
            case < 85: steps.Play($"wheel {m_random.Range(-5, 6)}"); break;
            case < 86: CloseWhileItOpens(); break;
            case < 88: steps.Play($"key {m_random.Any(s_keys)}"); break;
            case < 90: steps.Play($"size {m_random.Any(s_sizes)}"); break;
            case < 93: steps.Play($"{(m_random.Chance(0.3f) ? "minimize" : "away")} {AnySpan():0}m"); break;
            case 93 when m_random.Chance(0.5f): steps.Play($"ads {m_random.Any(s_films)}"); break;
            case < 94: steps.Play($"machine {(m_random.Chance(0.5f) ? "ahead" : "behind")} {m_random.Range(1, 120)}m"); break;
            case < 98: steps.Play($"store {AnyMood()}"); break;
            default: steps.Play($"store approve"); break;
        }
    }

    /// <summary>In minutes: mostly moments, sometimes days.</summary>
    float AnySpan() => MathF.Pow(4000, m_random.Value) - 1;

    /// <summary>The sheet of the store is one more screen, and so the most frequent mood.</summary>
    string AnyMood() => m_random.Chance(0.4f) ? "ask" : m_random.Any(s_moods).ToString().ToLowerInvariant();

    /// <summary>A button, or in a level mostly a toy: there, nearly every button leaves it.</summary>
    Vector2 AnyTarget()
    {
        if (Person.CanShoot && m_random.Chance(0.8f) && LevelController.Instance!.GameplayCamera is var camera && camera != null)
        {
            var toys = new List<Obstacle>();
            foreach (var toy in Obstacle.Alive) toys.Add(toy);
            if (toys.Count > 0) return camera.WorldToScreen(m_random.Any(toys).Owner.Position).AsVector2();
        }

        var choices = Choice.OnOffer();
        if (choices.Count == 0) return AnyPlace();
        var inviting = choices.FindAll(
            static choice => choice.Kind is ChoiceKind.Main or ChoiceKind.Coins or ChoiceKind.Video or ChoiceKind.Money);
        if (inviting.Count > 0 && m_random.Chance(0.35f)) choices = inviting;
        return m_random.Any(choices).Place;
    }

    void TapAgainAndAgain()
    {
        var place = AnyTarget();
        for (int left = m_random.Range(2, 8); left > 0; left--) TapTwo(place, place);
    }

    void CloseWhileItOpens()
    {
        Tap(AnyTarget());
        steps.Wait(m_random.Range(1, 25));
        steps.Play($"key {Key.Escape}");
    }

    void Drag()
    {
        var lists = Scenes.FindComponents<ScrollView>().Where(static list => list.IsActiveAndEnabled)
            .Select(static list => Rect.Of(list.Owner)!).Where(OnScreen.IsShown).ToList();
        Vector2 from = AnyPlace(), to = AnyPlace();
        if (lists.Count > 0 && m_random.Chance(0.6f))
        {
            var area = OnScreen.AreaOf(m_random.Any(lists));
            from = area.Center;
            to = from + new Vector2(m_random.Range(-0.3f, 0.3f), m_random.Range(-1f, 1f)) * area.Size;
        }

        steps.Play($"drag {Steps.At(from)} {Steps.At(to)} {m_random.Range(0.05f, 0.6f):0.##}");
    }

    void Tap(Vector2 place) => steps.Play($"tap {Steps.At(place)}");

    void TapTwo(Vector2 first, Vector2 second) => steps.Play($"tap both {Steps.At(first)} {Steps.At(second)}");

    Vector2 AnyPlace() => new Vector2(m_random.Value, m_random.Value) * Screen.Size;
}
