using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using Server;

namespace Game.Tests.Backend;

/// <summary>The server lets a device into another account than before: each account keeps the game that was played with it.</summary>
public sealed class ChangedLoginTests : OnlineTest
{
    /// <summary>What was won and bought with each account.</summary>
    readonly Dictionary<string, (int Level, int Coins)> m_games = [];

    Device m_device = null!;

    public enum Mishap
    {
        None,
        AnswerLost,

        /// <summary>For days, in which the game is played on and started again.</summary>
        ServerLost,

        Killed,

        /// <summary>The login changes only then.</summary>
        LoginChanges,

        /// <summary>The login has changed before, and leads back now.</summary>
        LoginChangesBack,

        /// <summary>And forth again, after the connection was made anew.</summary>
        LoginChangesTwice,
    }

    [Theory]
    [InlineData(Mishap.None)]
    [InlineData(Mishap.AnswerLost)]
    [InlineData(Mishap.ServerLost)]
    [InlineData(Mishap.Killed)]
    [InlineData(Mishap.LoginChanges)]
    [InlineData(Mishap.LoginChangesBack)]
    [InlineData(Mishap.LoginChangesTwice)]
    public void Each_account_keeps_its_game_whatever_happens_at_any_call_of_a_connect(Mishap mishap)
    {
        var (own, other) = BeginGames();
        foreach (string call in ChangeLogin(other, "", Mishap.None).Distinct().ToList())
        {
            if (mishap != Mishap.None) ChangeLogin(m_device.PlayerId == own ? other : own, call, mishap);
        }

        ChangeLogin(m_device.PlayerId == own ? other : own, "", Mishap.None);
        ChangeLogin(m_device.PlayerId == own ? other : own, "", Mishap.None);
        Assert.Equal(2, Server.Read(state => state.Accounts.Count));
        // A purchase's record that was on its way when the connection broke is sent again.
        Assert.All(TakeProblems(), static problem => Assert.Contains(nameof(IAPRecordCreationJob), problem));
    }

    [Fact]
    public void What_is_won_until_the_menu_is_free_belongs_to_the_game_that_leaves()
    {
        var (own, other) = BeginGames();
        Kill();
        int fetched = CallsOf("GetPlayerSave");
        LeadTo(other);
        Start();
        bool isBusy = true;
        PlayerSaveService.ConfigureResetUi(() => isBusy, null, null);
        Until(() => CallsOf("GetPlayerSave") > fetched);
        var end = Clock.GetUtcNow() + TimeSpan.FromMinutes(5);
        Until(() => Clock.GetUtcNow() >= end);
        Play();
        isBusy = false;
        Until(() => PlayerSaveService.OwnerId == other && IsInSync);
        ChangeLogin(own, "", Mishap.None);
    }

    /// <summary>On two devices, the second of which is played from now on.</summary>
    (string Own, string Other) BeginGames()
    {
        string other = BeginGame("other", level: 18), own = BeginGame("first", level: 31);
        m_device = Server.Read(state => state.Devices.Values.Single(device => device.PlayerId == own));
        return (own, other);
    }

    string BeginGame(string device, int level)
    {
        StartInSync(device);
        Level.Value = level;
        Sync();
        m_games[Backend.PlayerId] = (level, Coins.Value);
        return Backend.PlayerId;
    }

    /// <summary>Plays offline, and connects again with a login that leads to the other account.</summary>
    /// <returns>The calls of that connect.</returns>
    List<string> ChangeLogin(string to, string call, Mishap mishap)
    {
        string from = m_device.PlayerId;
        Server.GoAway();
        Play();
        Kill();
        Server.ComeBack();
        int before = Server.Calls.Count;
        if (mishap != Mishap.LoginChanges) LeadTo(to);
        if (mishap is Mishap.AnswerLost or Mishap.ServerLost) Server.Faults.DropNextAnswer(call);
        if (mishap == Mishap.ServerLost) Server.Faults.LeaveAfter(call);
        Start();
        if (mishap == Mishap.ServerLost)
        {
            Until(() => Server.Faults.IsAway || IsInSync);
            Play();
            Start();
            Play();
            Server.ComeBack();
        }
        else if (mishap is not (Mishap.None or Mishap.AnswerLost))
        {
            Server.Faults.Delay = TimeSpan.FromSeconds(1);
            Until(() => Server.Calls.Skip(before).Contains(call) || IsInSync);
            Server.Faults.Delay = default;
            if (mishap == Mishap.Killed) Start();
            else SignInAgain(mishap == Mishap.LoginChanges ? to : from);
            if (mishap == Mishap.LoginChangesTwice)
            {
                Server.CutConnections();
                Until(static () => !Backend.IsConnected);
                Until(static () => Backend.IsConnected);
                SignInAgain(to);
            }
        }

        Until(() => Backend.PlayerId == m_device.PlayerId && IsInSync);
        var calls = Server.Calls.Skip(before).ToList();
        Server.Faults.Clear();
        if (mishap == Mishap.None) Rest();
        var game = m_games[m_device.PlayerId];
        Assert.True((Level.Value, Coins.Value) == game && (Account.SavedNumber("level"), CoinsOnServer) == game,
            $"{mishap} at {call}: {m_device.PlayerId} has {(Level.Value, Coins.Value)} instead of {game}, "
            + $"and {(Account.SavedNumber("level"), CoinsOnServer)} on the server.");
        return calls;
    }

    /// <summary>Whoever is signed in, it counts for the account whose game is here.</summary>
    void Play()
    {
        Until(static () => IAPService.Instance.IsInitialized && !Save.IsResetPending);
        IAPService.Instance.Buy("coins1", null);
        Until(static () => !IAPService.Instance.IsPurchaseInFlight);
        Level.Value++;
        Coins.Value += 7;
        Step();
        var (level, coins) = m_games[PlayerSaveService.OwnerId];
        m_games[PlayerSaveService.OwnerId] = (level + 1, coins + 1007);
    }

    /// <summary>Before the answer that is on its way arrives: until then hardly any time passes.</summary>
    void SignInAgain(string player)
    {
        LeadTo(player);
        if (!Backend.Auth!.IsReady) return;
        var login = Backend.Auth.RefreshAsync();
        for (int i = 0; i < 1000 && !login.IsCompleted; i++) Step(0.0001);
        Await(login);
    }

    void LeadTo(string player) => Server.Change(state =>
    {
        m_device.PlayerId = player;
        state.RevokeSessions();
    });
}
