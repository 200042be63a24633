using Engine.Objects;
using Engine.UI;

namespace Driver;

/// <summary>Waiting, and setting the clock.</summary>
static class TimeCommands
{
    /// <summary>Services check the clock once a second.</summary>
    static readonly TimeSpan s_timeToNotice = TimeSpan.FromSeconds(1.1);

    [Command("wait SECONDS")]
    static void Wait(Session session, float seconds) => session.RunSeconds(seconds);

    [Command("until scene NAME SECONDS", "it is loaded")]
    static void UntilScene(Session session, string name, float seconds) => session.RunUntil(() => Scenes.IsLoaded(name), seconds);

    [Command("until object NAME SECONDS", "an active object has that name, or a path such as ShopPopup/CloseButton")]
    static void UntilObject(Session session, string name, float seconds) =>
        session.RunUntil(() => ObjectFinder.FindAll(name).Count > 0, seconds);

    [Command("until gone NAME SECONDS", "no active object has")]
    static void UntilGone(Session session, string name, float seconds) =>
        session.RunUntil(() => ObjectFinder.FindAll(name).Count == 0, seconds);

    [Command("until text TEXT SECONDS", "an active object shows just that; several words stand in double quotes")]
    static void UntilText(Session session, string text, float seconds)
    {
        bool isTranslated = session.Progress.Look == Look.Turkish && text.Any(char.IsLetter);
        string[] texts = isTranslated ? [text, .. Translations.InTurkish(text)] : [text];
        if (isTranslated) session.TryRunUntil(IsShown, seconds);
        else session.RunUntil(IsShown, seconds);

        bool IsShown() => Scenes.FindComponents<Text>().Exists(shown => texts.Contains(OnScreen.Read(shown)));
    }

    [Command("clock MOMENT", "lets time pass until then, in UTC, such as 2027-01-04T10:00", BeforeStart = true)]
    static void SetClock(Session session, DateTimeOffset moment)
    {
        var left = moment - session.Clock.GetUtcNow();
        if (left < TimeSpan.Zero) throw new ScriptException("that has passed already.");
        session.Clock.Advance(left);
        if (session.IsRunning) session.RunSeconds(s_timeToNotice.TotalSeconds);
    }

    [Command("machine ahead SPAN", "sets the machine's clock wrong, while no time passes", BeforeStart = true)]
    static void SetAhead(Session session, TimeSpan span) => SetError(session, span);

    [Command("machine behind SPAN", BeforeStart = true)]
    static void SetBehind(Session session, TimeSpan span) => SetError(session, -span);

    [Command("machine right", "its clock is put right again", BeforeStart = true)]
    static void SetRight(Session session) => SetError(session, TimeSpan.Zero);

    [Command("skip SPAN", "moves every clock on, by 45s, 90m, 12h or 3d; the last second is played", BeforeStart = true)]
    static void Skip(Session session, TimeSpan span)
    {
        var played = !session.IsRunning ? TimeSpan.Zero : span < s_timeToNotice ? span : s_timeToNotice;
        session.Clock.Advance(span - played);
        session.RunSeconds(played.TotalSeconds);
    }

    static void SetError(Session session, TimeSpan error)
    {
        session.Clock.WallClockOffset += error - session.Progress.ClockError;
        session.Progress.ClockError = error;
        ScriptServer.KeepClockRight(session);
        if (session.IsRunning) session.RunSeconds(s_timeToNotice.TotalSeconds);
    }
}
