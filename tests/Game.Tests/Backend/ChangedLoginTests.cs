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
        Killed,

        /// <summary>The login changes only then.</summary>
        LoginChanges,

        /// <summary>The login has changed before, and leads back now.</summary>
        LoginChangesBack,
    }

    [Theory]
    [InlineData(Mishap.None)]
    [InlineData(Mishap.AnswerLost)]
    [InlineData(Mishap.Killed)]
    [InlineData(Mishap.LoginChanges)]
    [InlineData(Mishap.LoginChangesBack)]
    public void Each_account_keeps_its_game_whatever_happens_at_any_call_of_a_connect(Mishap mishap)
    {
        string other = BeginGame("other", level: 18), own = BeginGame("first", level: 31);
        m_device = Server.Read(state => state.Devices.Values.Single(device => device.PlayerId == own));
        foreach (string call in ChangeLogin(other, "", Mishap.None).Distinct().ToList())
        {
            if (mishap != Mishap.None) ChangeLogin(m_device.PlayerId == own ? other : own, call, mishap);
        }

        ChangeLogin(m_device.PlayerId == own ? other : own, "", Mishap.None);
        ChangeLogin(m_device.PlayerId == own ? other : own, "", Mishap.None);
        Assert.Equal(2, Server.Read(state => state.Accounts.Count));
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
        PlayOffline();
        Kill();
        Server.ComeBack();
        int before = Server.Calls.Count;
        if (mishap != Mishap.LoginChanges) LeadTo(to);
        if (mishap == Mishap.AnswerLost) Server.Faults.DropNextAnswer(call);
        Start();
        if (mishap is not (Mishap.None or Mishap.AnswerLost))
        {
            Server.Faults.Delay = TimeSpan.FromSeconds(1);
            Until(() => Server.Calls.Skip(before).Contains(call) || IsInSync);
            Server.Faults.Delay = default;
            if (mishap == Mishap.Killed) Start();
            else LeadTo(mishap == Mishap.LoginChanges ? to : from);
            if (Backend.Auth!.IsReady) Await(Backend.Auth.RefreshAsync());
        }

        Until(() => Backend.PlayerId == m_device.PlayerId && IsInSync);
        var calls = Server.Calls.Skip(before).ToList();
        Rest();
        Server.Faults.Clear();
        var game = m_games[m_device.PlayerId];
        Assert.True((Level.Value, Coins.Value) == game && (Account.SavedNumber("level"), CoinsOnServer) == game,
            $"{mishap} at {call}: {m_device.PlayerId} has {(Level.Value, Coins.Value)} instead of {game}, "
            + $"and {(Account.SavedNumber("level"), CoinsOnServer)} on the server.");
        return calls;
    }

    void PlayOffline()
    {
        Server.GoAway();
        Until(static () => IAPService.Instance.IsInitialized);
        IAPService.Instance.Buy("coins1", null);
        Until(static () => !IAPService.Instance.IsPurchaseInFlight);
        Level.Value++;
        Coins.Value += 7;
        Step();
        var (level, coins) = m_games[m_device.PlayerId];
        m_games[m_device.PlayerId] = (level + 1, coins + 1007);
    }

    void LeadTo(string player) => Server.Change(state =>
    {
        m_device.PlayerId = player;
        state.RevokeSessions();
    });
}
