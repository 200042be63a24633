/*
 * Drives the game through random gifts, faults, restarts and changes of device, and checks after
 * each act that coins and ledger agree and that the server's ledger only grows. Act picks the
 * event, Restart and Recover keep track of which gifts may still be lost, and Check compares the
 * result with m_owed and m_lastOnServer. A second test kills a separate process again and again
 * and applies the same server check to its save.
 */
using Engine.Loop;
using Foundation.Tests;

namespace Game.Tests.Backend;

/// <summary>Two devices of one account take turns, while the server and the program fail at random.</summary>
public sealed partial class TwoDeviceTests : OnlineTest
{
    /// <summary>
    /// UpdatePlayerSave and GetPlayer are picked by index; the first stands twice, so it is dropped
    /// in two of six cases.
    /// </summary>
    static readonly string[] s_calls =
        ["UpdatePlayerSave", "UpdatePlayerSave", "GetPlayer", "GetPlayerSave", "/auth/refresh", "/auth/device"];

    /// <summary>The gifts that must never be lost.</summary>
    readonly HashSet<int> m_owed = [];

    string m_playerId = "";

    /// <summary>What keeps the disk from taking anything; null while it works.</summary>
    string? m_fullDisk;

    /// <summary>
    /// The ledger as last seen on the server. A later one has to begin with this text, so accepted
    /// gifts can be neither removed nor reordered.
    /// </summary>
    string m_lastOnServer = "";
    int m_gifts;

    /// <summary>True once no save from the other device can still replace this one's.</summary>
    bool m_isUpToDate;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Nothing_is_paid_twice_and_nothing_is_lost_that_the_rules_keep(int seed)
    {
        StartInSync();
        (m_playerId, m_isUpToDate) = (Backend.PlayerId, true);
        // The second device is a new install, which has to join this account instead of opening
        // its own.
        Server.Change(state => state.JoinNextInstallTo = m_playerId);
        var random = new Random(seed);
        for (int i = 0; i < 120; i++)
        {
            Act(random);
            // Up to eleven frames, about a quarter of them a whole second long, so acts fall both
            // within and after pending calls.
            for (int frames = random.Next(12); frames > 0; frames--) Step(random.Next(4) == 0 ? 1 : 0.02);
            Check();
        }

        // Both devices catch up, one after the other, so the comparison below covers a save that
        // has passed through each.
        Recover();
        ChangeDevice();
        Recover();
        Assert.Equal(m_lastOnServer, GrantLedger.Text);
        // The first argument is the superset: each owed gift has to be in the ledger, which may
        // hold others too.
        Assert.Subset(GrantLedger.Numbers(m_lastOnServer).ToHashSet(), m_owed);
        Assert.Equal(1, Server.Read(state => state.Accounts.Count));
        Assert.All(TakeProblems(), static problem => Assert.Contains("Failed to save file", problem));
    }

    [Fact]
    public void A_program_killed_at_any_moment_of_sign_in_upload_and_reset_has_a_sound_save()
    {
        using var server = new Server.TestServer(TimeProvider.System);
        var random = new Random(1);
        string[] program =
            ["exec", typeof(OnlineProgram).Assembly.Location, OnlineProgram.Argument, PathOf("killed"), server.HubUrl];
        for (int kill = 0; kill < 2 * KilledProgram.KillsPerLane; kill++)
        {
            // The upper bound grows with the round: the first waits for one or two lines, the
            // eleventh for up to 22. Early kills hit the sign-in, later ones can get further.
            var lines = KilledProgram.RunAndKill(program, lines: random.Next(1, 3 + 2 * kill), milliseconds: random.Next(20));
            Assert.DoesNotContain(lines, line => line.StartsWith("LOST"));
            foreach (var account in server.Read(state => state.Accounts.Values.Where(each => each.Save != null).ToList()))
            {
                CheckOnServer(account.Save!.Data);
                // In even rounds the save changes on the server, as if by another device, so the
                // next run finds one that differs from its own.
                if (kill % 2 == 0) server.WriteSave(account.Player.Id!, "player_name", $"Other{kill}");
            }
        }

        // None is possible too, if each run died before its sign-in.
        Assert.InRange(server.Read(state => state.Accounts.Count), 0, 1);
    }

    void Act(Random random)
    {
        switch (random.Next(27))
        {
            case < 8: Give(++m_gifts); break;
            // Repeats the last gift of the ledger, which must not pay twice. With an empty ledger
            // it gives a new one; the counter moves on in both cases, so numbers may be skipped.
            case 8: Give(GrantLedger.Numbers(GrantLedger.Text).LastOrDefault(++m_gifts)); break;
            case 9: Server.GoAway(); break;
            case 10 or 11: Server.Faults.Clear(); break;
            case 12: Server.Faults.Delay = TimeSpan.FromSeconds(random.Next(1, 20)); break;
            case 13 or 14: Server.Faults.DropNextAnswer(s_calls[random.Next(s_calls.Length)]); break;
            case 15: Server.CloseConnections(); break;
            case 16: Server.Change(state => state.RevokeSessions()); goto case 17;
            case 17: Server.CutConnections(); break;
            case 18: App.SetFocus(!App.HasFocus); break;
            case 19 or 20: Restart(Device); break;
            case 21: ChangeDevice(); break;
            case 22: m_fullDisk ??= FillDisk(); break;
            case 23: MakeRoom(); break;
            default: Recover(); break;
        }
    }

    /// <summary>Like the game's features, it holds a gift back while the save is about to be replaced.</summary>
    void Give(int number)
    {
        if (Save.IsResetPending) return;
        GrantLedger.Grant(number);
        // Before the device has caught up, the other's save may still replace this one, so the
        // gift isn't owed.
        if (m_isUpToDate) m_owed.Add(number);
    }

    void Recover()
    {
        Server.Faults.Clear();
        // Like the cleared faults, this comes before Sync, which needs both server and disk to
        // work.
        MakeRoom();
        Sync();
        m_isUpToDate = true;
        Check();
    }

    void MakeRoom()
    {
        if (m_fullDisk != null) Directory.Delete(m_fullDisk);
        m_fullDisk = null;
    }

    void ChangeDevice() => Restart(Device == "first" ? "second" : "first");

    /// <summary>
    /// Gifts that haven't reached the server are lost with a full disk, and may be overwritten by the other device.
    /// </summary>
    void Restart(string device)
    {
        Kill();
        // The same device with a working disk reads its own save again, so m_owed stays as it is.
        if (device != Device || m_fullDisk != null)
        {
            // An upload sent before the kill may still be accepted, so the server's save is read
            // only after it has come to rest.
            Until(() => Server.IsIdle);
            // If 4, 5 and 6 are owed and the server has only 4 and 5, gift 6 is no longer owed.
            m_owed.IntersectWith(GrantLedger.Numbers(CheckOnServer(Server.Read(state => state.Accounts[m_playerId].Save!.Data))));
            m_isUpToDate = false;
        }

        // Comes after the check above, which needs to know whether the disk was full, and before
        // the start, which needs the room.
        MakeRoom();
        Start(device);
    }

    void Check()
    {
        CheckOnServer(Server.Read(state => state.Accounts[m_playerId].Save!.Data));
        // While a reset is pending, the local save is about to be replaced and needn't agree with
        // anything.
        if (Save.IsResetPending || Save.IsSwitchResetPending) return;
        Assert.True(GrantLedger.IsBalanced, $"{Coins.Value} coins for{GrantLedger.Text}");
        if (m_isUpToDate) Assert.Subset(GrantLedger.Numbers(GrantLedger.Text).ToHashSet(), m_owed);
    }

    /// <summary>Checks that the server keeps whatever it has accepted once.</summary>
    string CheckOnServer(Dictionary<string, object?> save)
    {
        string ledger = save.GetValueOrDefault(GrantLedger.Key) as string ?? "";
        Assert.StartsWith(m_lastOnServer, ledger);
        Assert.True(GrantLedger.Balances(ledger, Convert.ToInt64(save["Int_Coin"])), $"{save["Int_Coin"]} coins for{ledger}");
        return m_lastOnServer = ledger;
    }
}
