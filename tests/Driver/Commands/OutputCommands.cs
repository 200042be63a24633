using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;
using Engine.UI.Widgets;

namespace Driver;

/// <summary>Pictures and recordings.</summary>
static class OutputCommands
{
    const string WideSize = "1600x900";

    static SoundRecorder? s_recorder;

    [Command("shot NAME", "a picture in OUTPUT, and a check")]
    public static void Shot(Session session, string name)
    {
        if (session.Progress.Look == Look.Measured) Check(session);
        else if (session.Progress.Look == Look.Wide) TakeWidePicture(session, name);
        else TakePicture(session, name);
        ScreenCensus.Note(session, name);
        PlaceCheck.Compare(session, name);
    }

    /// <summary>A wide window may show a whole list. Afterwards the list stands where the script had scrolled it.</summary>
    static void TakeWidePicture(Session session, string name)
    {
        string size = session.Progress.Size;
        var places = Scenes.FindComponents<ScrollView>().ConvertAll(list => (list.Content, list.Content.AnchoredPosition));
        session.Resize(WideSize);
        TakePicture(session, name);
        session.Resize(size);
        foreach (var (content, place) in places)
        {
            if (content != null) content.AnchoredPosition = place;
        }
    }

    public static void TakePicture(Session session, string name)
    {
        Check(session);
        FrameLoop.Run(FrameStep.Drawing);
        if (!Screenshot.Save(Path.Combine(session.Output, name + ".png")))
            throw new ScriptException("nothing can be drawn here; is OpenGL installed?");
    }

    [Command("film NAME SECONDS RATE", "a contact sheet of what the next commands show, with RATE pictures a second")]
    static void StartFilm(Session session, string name, float seconds, int rate) => _ = new Film(session, name, seconds, rate);

    [Command("check", "fails on cut texts, raw keys and buttons outside the safe area; costs no picture")]
    public static void Check(Session session)
    {
        var check = new ScreenCheck();
        session.RunFrame();
        foreach (string fault in check.FindFaults()) session.Problems.Add(fault);
    }

    [Command("record NAME", "the sound from here to the next record or the end, as a WAV file in OUTPUT, and what began when")]
    static void Record(Session session, string name)
    {
        if (s_recorder == null) session.Ending += () => s_recorder?.Dispose();
        s_recorder?.Dispose();
        s_recorder = new SoundRecorder(session, Path.Combine(session.Output, name + ".wav"));
    }
}
