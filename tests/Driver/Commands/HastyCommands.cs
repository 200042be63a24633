using Core.Gameplay;
using Engine.Input;
using Engine.Loop;

namespace Driver;

/// <summary>What an impatient player does to the program.</summary>
static class HastyCommands
{
    /// <summary>In seconds.</summary>
    const double LongestWay = 300;

    [Command("tap both X Y X Y", "two taps within 50 ms")]
    static void TapBoth(Session session, float firstX, float firstY, float secondX, float secondY)
    {
        InputCommands.TapAtOnce(session, firstX, firstY);
        InputCommands.TapAtOnce(session, secondX, secondY);
    }

    [Command("wheel TICKS")]
    static void Wheel(Session session, int ticks)
    {
        PlayerInput.Report(new InputEvent(InputKind.Wheel, Position: new System.Numerics.Vector2(0, ticks)));
        session.RunFrames(2);
    }

    [Command("away SPAN", "the window has no focus for so long")]
    static void BeAway(Session session, TimeSpan span)
    {
        App.SetFocus(false);
        session.RunFrames(2);
        session.Clock.Advance(span);
        App.SetFocus(true);
    }

    [Command("minimize SPAN", "the program stands still for so long")]
    static void Minimize(Session session, TimeSpan span)
    {
        App.SetFocus(false);
        App.SetPaused(true);
        session.RunFrames(2);
        session.Clock.Advance(span);
        App.SetPaused(false);
        App.SetFocus(true);
    }

    [Command("shoot SECONDS SEED", "plays the level for so long as a person would, whatever comes of it")]
    static void Shoot(Session session, float seconds, int seed)
    {
        var player = new LevelPlayer(LevelPlayer.Style.Person, seed);
        for (int end = Time.Frame + Session.FramesIn(seconds); player.IsTouching || (Time.Frame < end && !Person.IsCovered);)
        {
            player.Play();
            session.RunFrame();
        }
    }

    [Command("win after SECONDS", "the level is won then, whatever the script does meanwhile")]
    static void WinAfter(Session session, float seconds)
    {
        int frame = Time.Frame + Session.FramesIn(seconds);
        string? attempt = LevelController.SessionId;
        session.FrameRan += Win;

        void Win()
        {
            if (Time.Frame < frame) return;
            session.FrameRan -= Win;
            if (attempt != null && attempt == LevelController.SessionId && LevelController.Instance!.State == AttemptState.Playing)
                LevelController.Instance.DebugForceSuccess();
        }
    }

    [Command("find level", "closes and claims whatever is open, until a level can be played")]
    static void FindLevel(Session session)
    {
        var person = new Person(session) { IsCurious = false };
        for (int end = Time.Frame + Session.FramesIn(LongestWay); !Person.CanShoot; person.Step())
        {
            if (Time.Frame > end) throw session.Failure("stuck: no way leads to a level");
        }
    }
}
