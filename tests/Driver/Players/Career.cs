using Core.Gameplay;
using Core.Lives;
using Engine.Loop;
using Foundation;

namespace Driver;

/// <summary>Plays level after level as a patient person would, and notes at which level each screen was first met.</summary>
sealed class Career
{
    const string MetNote = "met ";
    const int LevelsADay = 10, MostAttempts = 30;

    /// <summary>Timeout in game seconds, for a level and for reaching the next one.</summary>
    const double LongestWay = 600;

    static readonly TimeSpan s_night = TimeSpan.FromHours(23);

    readonly Session m_session;
    readonly Person m_person;
    readonly bool m_isQuick, m_takesPictures;
    int m_losses;

    Career(Session session, string[] manner)
    {
        if (manner.Except(["buying", "hurried", "quickly", "pictures"]).FirstOrDefault() is { } unknown)
            throw new ScriptException($"\"{unknown}\" is no way to play a career.");
        (m_session, m_isQuick, m_takesPictures) = (session, manner.Contains("quickly"), manner.Contains("pictures"));
        bool isHurried = manner.Contains("hurried");
        m_person = new Person(session)
        {
            Buys = manner.Contains("buying"),
            IsHurried = isHurried,
            IsCurious = !isHurried,
            Looked = NoteScreens,
        };
    }

    static int Level => Variable.IsInitialized ? Variable.GetValue<int>("Int_CurrentLevel") : 0;

    [Command("career LEVEL", "plays on until that is the player's level: levels, popups, claims, a night after every ten")]
    public static void Play(Session session, int level) => new Career(session, []).PlayTo(level);

    [Command("career LEVEL MANNER...",
        "buying: takes each offer once; hurried: goes straight to the next level; quickly: wins without shooting; pictures: of each new screen")]
    public static void Play(Session session, int level, string manner) => new Career(session, manner.Split(' ')).PlayTo(level);

    [Command("leave for menu", "wins the level, if one is open, and closes or claims all that opens until the menu is quiet")]
    static void GoToMenu(Session session)
    {
        var career = new Career(session, ["quickly"]);
        career.m_person.WantsTheMenu = true;
        if (Person.CanShoot) career.PlayLevel();
        for (int quietLooks = 0; quietLooks < 5; quietLooks = Person.IsInQuietMenu ? quietLooks + 1 : 0)
        {
            career.Go(() => Person.IsInQuietMenu, career.m_person.Step, "no way leads to the menu");
            session.RunSeconds(1);
        }
    }

    [Topic("met", "the level at which a career first saw each screen", OnRequest = true)]
    public static Dictionary<string, string> Met(Session session) => session.Progress.Notes
        .Where(note => note.Key.StartsWith(MetNote)).ToDictionary(note => note.Key[MetNote.Length..], note => note.Value);

    void PlayTo(int goal)
    {
        for (int attempts = 1; ; attempts++)
        {
            Go(() => Person.CanShoot || (Level >= goal && Person.IsInQuietMenu), m_person.Step, "no way leads to a level");
            Ledger.Balance(m_session);
            int level = Level;
            if (level >= goal) return;
            if (attempts > MostAttempts) throw m_session.Failure($"level {level} isn't won in {MostAttempts} attempts");
            PlayLevel();
            if (Level == level)
            {
                m_losses++;
                continue;
            }

            attempts = 0;
            if (level % LevelsADay == 0) Sleep(level);
        }
    }

    void PlayLevel()
    {
        m_person.BeginLevel();
        if (m_isQuick) LevelController.Instance!.DebugForceSuccess();
        var player = new LevelPlayer(seed: Time.Frame);
        Go(() => LevelPlayer.IsOver, () =>
        {
            if (Person.IsCovered) m_person.Step();
            else player.Play();
            m_session.RunFrame();
        }, "the level doesn't end");
        m_session.RunSeconds(1);
    }

    void Sleep(int level)
    {
        int coins = Variable.GetValue<int>("Int_Coin");
        Console.WriteLine($"after level {level}: {coins} coins, {LifeService.Instance.Lives} lives, {m_losses} attempts lost");
        m_losses = 0;
        Go(() => Person.CanShoot || Person.IsInQuietMenu, m_person.Step, "no way leads on from the won level");
        App.SetFocus(false);
        m_session.Clock.Advance(s_night);
        App.SetFocus(true);
    }

    void Go(Func<bool> isThere, Action step, string failure)
    {
        int lastFrame = Time.Frame + Session.FramesIn(LongestWay);
        while (!isThere())
        {
            if (Time.Frame > lastFrame) throw m_session.Failure(failure);
            step();
        }
    }

    void NoteScreens()
    {
        foreach (string screen in ScreenTopics.Screens().ToList())
        {
            if (!m_session.Progress.Notes.TryAdd(MetNote + screen, Level.ToString())) continue;
            Console.WriteLine($"level {Level}: {screen}");
            m_session.RunSeconds(0.6);
            if (m_takesPictures) OutputCommands.Shot(m_session, $"{Level:000}-{screen}");
            else OutputCommands.Check(m_session);
        }
    }
}
