using System.Numerics;
using Engine.Input;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Driver;

/// <summary>Touches and keys, sent through the same input path as a player's.</summary>
static class InputCommands
{
    /// <summary>How long a tap waits for its target to appear and be uncovered, in seconds.</summary>
    const float Patience = 3;

    /// <summary>
    /// A target that moves by more than this fraction of the window's height in a frame counts as still moving.
    /// </summary>
    const float RestingStep = 0.002f;

    [Command("tap NAME", "touches the object's middle; fails if it is still missing, covered or disabled after 3 seconds")]
    public static void Tap(Session session, string name)
    {
        Vector2? place = null;
        session.TryRunUntil(HasComeToRest, Patience);
        Tap(session, place ?? throw session.Failure(TouchTarget.Explain(name)));

        bool HasComeToRest()
        {
            var before = place;
            place = TouchTarget.FindFreePlace(name);
            return place != null && before != null && Vector2.Distance(place.Value, before.Value) <= RestingStep * Screen.Height;
        }
    }

    [Command("tap X Y", "pixels from the upper left corner")]
    static void Tap(Session session, float x, float y) => Tap(session, Point(x, y));

    [Command("tap on X Y SECONDS", "every 0.4 s, whatever happens there")]
    static void TapOn(Session session, float x, float y, float seconds)
    {
        int end = Time.Frame + Session.FramesIn(seconds);
        while (Time.Frame < end)
        {
            Tap(session, Point(x, y));
            session.RunSeconds(0.3f);
        }
    }

    [Command("poke NAME", "touches where the object is at once, whatever covers it")]
    static void Poke(Session session, string name) => Tap(session, TouchTarget.PlaceOf(ObjectFinder.Find(session, name)));

    [Command("reveal NAME", "scrolls the list around the object until it shows")]
    static void Reveal(Session session, string name)
    {
        var target = ObjectFinder.Find(session, name);
        var (list, rect) = (target.GetAbove<ScrollView>(), Rect.Of(target));
        if (list == null || rect == null) throw new ScriptException($"\"{name}\" is in no scroll view.");
        list.ScrollTo(rect);
        session.RunFrames(2);
    }

    [Command("hold X Y", "puts a finger down and leaves it there")]
    static void Hold(Session session, float x, float y)
    {
        Report(InputKind.TouchBegan, Point(x, y));
        session.RunFrame();
    }

    [Command("release X Y", "lifts that finger")]
    static void Release(Session session, float x, float y)
    {
        Report(InputKind.TouchEnded, Point(x, y));
        session.RunFrames(2);
    }

    [Command("drag X Y X Y SECONDS")]
    static void Drag(Session session, float fromX, float fromY, float toX, float toY, float seconds) =>
        Drag(session, Point(fromX, fromY), Point(toX, toY), seconds);

    public static void Drag(Session session, Vector2 from, Vector2 to, float seconds)
    {
        Report(InputKind.TouchBegan, from);
        session.RunFrame();
        int steps = Math.Max(1, Session.FramesIn(seconds));
        for (int i = 1; i <= steps; i++)
        {
            Report(InputKind.TouchMoved, Vector2.Lerp(from, to, (float)i / steps));
            session.RunFrame();
        }

        Report(InputKind.TouchEnded, to);
        session.RunFrames(2);
    }

    [Command("key NAME", "such as Escape")]
    static void Press(Session session, Key key)
    {
        PlayerInput.Report(new InputEvent(InputKind.KeyDown, Key: key));
        session.RunFrames(2);
        PlayerInput.Report(new InputEvent(InputKind.KeyUp, Key: key));
        session.RunFrame();
    }

    [Command("type TEXT...")]
    static void Type(Session session, string text)
    {
        PlayerInput.Report(new InputEvent(InputKind.Text, Text: text));
        session.RunFrames(2);
    }

    /// <param name="place">In pixels from the lower left corner, as the engine counts.</param>
    public static void Tap(Session session, Vector2 place)
    {
        Report(InputKind.TouchBegan, place);
        session.RunFrames(4);
        Report(InputKind.TouchEnded, place);
        session.RunFrames(2);
    }

    /// <summary>As fast as a finger can.</summary>
    public static void TapAtOnce(Session session, float x, float y)
    {
        Report(InputKind.TouchBegan, Point(x, y));
        session.RunFrame();
        Report(InputKind.TouchEnded, Point(x, y));
        session.RunFrame();
    }

    static void Report(InputKind kind, Vector2 place) => PlayerInput.Report(new InputEvent(kind, Touch.MouseId, place));

    static Vector2 Point(float x, float y) => new(x, Screen.Height - y);
}
