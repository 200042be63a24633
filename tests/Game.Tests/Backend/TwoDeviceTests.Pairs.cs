/*
 * Plays one action on each of two devices that share an account, under a chosen connection state,
 * then restarts both in turn until their saves agree. PlayOn starts a device, lets Do act and
 * kills it again; StartThroughKills then interrupts the recovery at one observed change after
 * another. What the plays should leave behind gathers in m_buyers and m_highestLevel, from which
 * the test works out the expected level and coins. The device and the server must both end with
 * these numbers.
 */
using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Game.Tests.Backend;

/// <summary>One thing is done on each device, and then both are started in turn, killed at each step on the way.</summary>
public sealed partial class TwoDeviceTests
{
    const string ClaimedKey = "shop_purchased_prize";
    const int CommonLevel = 18, StartCoins = 1000, Prize = 10, Price = 100;

    static readonly Dictionary<string, (string Product, int Coins)> s_products =
        new() { ["first"] = ("coins1", 1000), ["second"] = ("coins3", 6000) };

    /// <summary>
    /// A set of devices, so each one's product counts once in the expected coins: with both in it,
    /// 1000 + 6000 = 7000.
    /// </summary>
    readonly HashSet<string> m_buyers = [];
    /// <summary>
    /// Raised by PlayOn after each play, since the higher level has to win when the saves meet.
    /// </summary>
    int m_highestLevel = CommonLevel, m_boostersBefore;

    public enum Play { Opened, Bought, Claimed, Spent, Lost, Won }

    public enum Link { Online, AnswerLost, Offline }

    /// <summary>
    /// Six plays on each device, three links for the first and two for the second: 6 * 3 * 6 * 2 =
    /// 216 cases.
    /// </summary>
    public static IEnumerable<object[]> AllPairs =>
        from first in Enum.GetValues<Play>()
        from second in Enum.GetValues<Play>()
        from link in Enum.GetValues<Link>()
        from otherLink in (Link[])[Link.Online, Link.Offline]
        select new object[] { first, link, second, otherLink };

    static long Boosters => EconomyService.Instance.GetBalance(GameResourceType.FairyDust);

    [Theory]
    [InlineData(Play.Won, Link.Offline, Play.Opened, Link.Online)]
    [InlineData(Play.Won, Link.Offline, Play.Bought, Link.AnswerLost)]
    [InlineData(Play.Bought, Link.Offline, Play.Won, Link.Offline)]
    [InlineData(Play.Bought, Link.AnswerLost, Play.Bought, Link.Offline)]
    [InlineData(Play.Claimed, Link.Online, Play.Claimed, Link.Offline)]
    [InlineData(Play.Spent, Link.Offline, Play.Bought, Link.Online)]
    public void What_is_won_or_bought_on_two_devices_stays_and_comes_once(Play play, Link link, Play otherPlay, Link otherLink)
    {
        StartInSync("first");
        (Level.Value, m_boostersBefore) = (CommonLevel, (int)Boosters);
        // The start level has to be on the server before the second device joins the account, so
        // that both set out from the same save.
        Sync();
        Server.Change(state => state.JoinNextInstallTo = Backend.PlayerId);
        StartInSync("second");

        PlayOn("first", play, link);
        PlayOn("second", otherPlay, otherLink);
        // Each device gets two turns, so the first also meets what the second has uploaded after
        // it.
        foreach (string device in (string[])["first", "second", "first", "second"]) StartThroughKills(device);

        // Does nothing if the prize has survived from a play; otherwise it is granted now. Either
        // way exactly one Prize belongs in the sum.
        Claim();
        Sync();
        int paid = m_buyers.Sum(device => s_products[device].Coins);
        // Counted from the boosters that are left, not from the play: a purchase lost with an
        // overwritten save is fine as long as its coins are back. One more booster means 100 coins
        // fewer, none means the full sum.
        long spent = Price * (Boosters - m_boostersBefore);
        Assert.Equal((m_highestLevel, StartCoins + paid + Prize - spent), (Level.Value, Coins.Value));
        Assert.Equal((Level.Value, Coins.Value), (Account.SavedNumber("level"), CoinsOnServer));
    }

    [Theory]
    [MemberData(nameof(AllPairs))]
    [Trait("Category", "Long")]
    public void No_pair_takes_a_level_or_a_purchase(Play play, Link link, Play otherPlay, Link otherLink) =>
        What_is_won_or_bought_on_two_devices_stays_and_comes_once(play, link, otherPlay, otherLink);

    static void Claim()
    {
        if (Config.Get(ClaimedKey, false)) return;
        EconomyService.Instance.Grant(
            GameResourceType.Coin, Prize, EconomyTransaction.For("test", PaymentMethod.Free).WithGrant("prize"));
        // Synced along with the coins, so a device that takes over the save also learns that the
        // prize is gone.
        Config.Set(ClaimedKey, true, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }

    void PlayOn(string device, Play play, Link link)
    {
        if (link == Link.Offline) Server.GoAway();
        Start(device);
        if (link != Link.Offline) Sync();
        if (link == Link.AnswerLost)
        {
            // Set after the Sync above, so that the faults hit the upload of the play and not that
            // of the start.
            Server.Faults.DropNextAnswer("UpdatePlayerSave");
            Server.Faults.LeaveAfter("UpdatePlayerSave");
        }

        Do(play);
        // Gives an upload the frames to set out before the kill; only an online device also waits
        // for it to finish.
        for (int i = 0; i < 20; i++) Step();
        m_highestLevel = Math.Max(m_highestLevel, Level.Value);
        if (link == Link.Online) Sync();
        Kill();
        Server.Faults.Clear();
        Server.ComeBack();
    }

    void Do(Play play)
    {
        switch (play)
        {
            case Play.Opened:
                Clock.Advance(TimeSpan.FromHours(25));
                break;
            case Play.Bought:
                Until(() => IAPService.Instance.IsInitialized);
                IAPService.Instance.Buy(s_products[Device].Product, null);
                // The purchase has to be over before the save is written below and the device is
                // killed.
                Until(() => !IAPService.Instance.IsPurchaseInFlight);
                m_buyers.Add(Device);
                break;
            case Play.Claimed:
                Claim();
                break;
            case Play.Spent:
                EconomyService.Instance.TryPurchase(GameResourceType.Coin, Price, [new(GameResourceType.FairyDust, 1)],
                    EconomyTransaction.For("test", PaymentMethod.Coins), out _);
                break;
            case Play.Lost:
                Config.Set("consecutive_fails", Config.Get("consecutive_fails", 0) + 1, ConfigFlags.Synced);
                break;
            case Play.Won:
                // Different steps tell the devices apart: from level 18 the first reaches 20 and
                // the second, if it hasn't seen that, 21.
                Level.Value += Device == "first" ? 2 : 3;
                break;
        }

        GlobalSave.SaveToDisk();
    }

    /// <summary>Starts again and again, each time getting one step further before the game is killed.</summary>
    void StartThroughKills(string device)
    {
        for (int steps = 1; ; steps++)
        {
            Start(device);
            int changes = 0, quietFrames = 0;
            string last = "";
            // Counts changes of a snapshot of the connection, the save's state and the coins. The
            // first frame counts as one, since last starts empty, so with steps = 1 the run ends
            // at the first real change after it. Eleven quiet frames in a row end it as well.
            Until(() =>
            {
                string now =
                    $"{Backend.IsConnected} {Save.IsFlushInFlight} {Save.IsResetPending} {Save.IsSwitchResetPending} {Coins.Value}";
                if (now != last) changes++;
                last = now;
                bool isQuiet = IsInSync && !IAPService.Instance.HasPendingUploads && !Backend.Link.IsWaitingForAnswer;
                quietFrames = isQuiet ? quietFrames + 1 : 0;
                return changes > steps || quietFrames > 10;
            });
            // The run came to rest before its limit, so there is no later step left to interrupt.
            // This is the only way out of the loop.
            if (changes <= steps) return;
        }
    }
}
