using Core.Economy;
using Core.Lives;
using Core.Shop.Data;

namespace Game.Tests.Economy;

/// <summary>A long random sequence of operations, checked against a ledger of what the player must own.</summary>
public sealed class RandomSequenceTests : GameTest
{
    const int Sequences = 1000;
    const int StepsEach = 8;
    const int MaxLives = 5;

    /// <summary>How many recent grant ids are repeated now and then, as after a lost response.</summary>
    const int LatestIds = 20;

    static readonly TimeSpan s_regen = TimeSpan.FromMinutes(30);

    readonly List<string> m_ids = [];
    readonly HashSet<string> m_paid = [];
    long m_coins = 1000;
    long m_balls = 3;
    int m_lives = MaxLives;

    /// <summary>The time waited towards the next life.</summary>
    TimeSpan m_waited;

    static EconomyService Economy => EconomyService.Instance;

    [Fact]
    public void Nothing_is_lost_or_won_by_restarts_repeats_and_changes_of_the_clock()
    {
        for (int sequence = 0; sequence < Sequences; sequence++)
        {
            var random = new Random(sequence);
            for (int step = 0; step < StepsEach; step++) Play(random);
            switch (random.Next(6))
            {
                case 0:
                    // Where the clock was set back, time goes on from the last save.
                    GlobalSave.CurrentFile.Flush();
                    GlobalSave.SaveToDisk();
                    KillAndStart();
                    break;
                case 1: QuitAndStart(); break;
            }

            var expected = (m_coins, m_balls, m_lives, m_waited);
            var waited = LifeService.Instance.IsRegenerating
                ? Engine.Loop.Time.UtcNow - CountdownService.Instance.GetStartTime("LivesRegen")
                : default;
            var found = (Economy.GetBalance(GameResourceType.Coin), Economy.GetBalance(GameResourceType.BigBall),
                LifeService.Instance.Lives, waited);
            Assert.True(expected == found, $"sequence {sequence}: expected {expected}, found {found}");
        }

        Assert.All(TakeProblems(), problem => Assert.Contains("was already applied", problem));
    }

    void Play(Random random)
    {
        int amount = random.Next(1, 200);
        switch (random.Next(6))
        {
            case 0:
                string grant = SomeId(random);
                Economy.Grant(GameResourceType.Coin, amount, Because(grant));
                if (m_paid.Add(grant)) m_coins += amount;
                break;
            case 1:
                bool isPaid = Economy.TrySpend(GameResourceType.Coin, amount, Because(null)).Success;
                Assert.Equal(m_coins >= amount, isPaid);
                if (isPaid) m_coins -= amount;
                break;
            case 2:
                Buy(SomeId(random), amount, GameResourceType.BigBall, () => m_balls++);
                break;
            case 3:
                Buy(SomeId(random), amount, GameResourceType.Life, () => ChangeLives(1));
                break;
            case 4:
                LifeService.Instance.BeginLevel();
                LifeService.Instance.OnLevelFailed();
                ChangeLives(-1);
                break;
            case 5:
                var time = TimeSpan.FromMinutes(random.Next(-40, 60));
                Pass(time);

                // A clock that is set back doesn't undo what has passed.
                if (m_lives < MaxLives && time > TimeSpan.Zero) m_waited += time;
                for (; m_waited >= s_regen && m_lives < MaxLives; m_waited -= s_regen) m_lives++;
                ChangeLives(0);
                break;
        }
    }

    void Buy(string id, int price, GameResourceType goods, Action deliver)
    {
        bool isKnown = m_paid.Contains(id);
        bool isPossible = m_coins >= price && (goods != GameResourceType.Life || m_lives < MaxLives);
        Assert.Equal(isKnown || isPossible, Economy.TryPurchase(
            GameResourceType.Coin, price, [new(goods, 1)], Because(id, PaymentMethod.Coins), out _));
        if (isKnown || !isPossible) return;
        m_paid.Add(id);
        m_coins -= price;
        deliver();
    }

    void ChangeLives(int change)
    {
        m_lives = Math.Clamp(m_lives + change, 0, MaxLives);
        if (m_lives == MaxLives) m_waited = default;
    }

    string SomeId(Random random)
    {
        if (m_ids.Count > LatestIds && random.Next(4) == 0) return m_ids[^random.Next(1, LatestIds)];
        m_ids.Add(GrantIds.New());
        return m_ids[^1];
    }

    static EconomyTransaction Because(string? grantId, PaymentMethod payment = PaymentMethod.Free) =>
        EconomyTransaction.For("test", payment).WithGrant(grantId);
}
