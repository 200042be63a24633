using Core.Economy;
using Core.LiveOps;
using Core.Shop.Data;
using Core.UI;
using DorvoBrumo.Backend.Save;

namespace Core.Shop;

/// <summary>
/// What was paid while no round was there to show it: it was over, closed, locked or switched off. The menu reveals it when it is
/// quiet, or the "Thank you" of a purchase does.
/// </summary>
public static class PaidUnseen
{
    static readonly List<Reward> s_rewards = [];

    /// <summary>The game that was given them, as <see cref="PlayerSaveService.GameVersion"/>.</summary>
    static int s_game;

    public static bool IsEmpty => Rewards.Count == 0;

    /// <summary>Asked for once a second, so that it allocates nothing while there are none.</summary>
    public static long Coins => IsEmpty ? 0 : Reward.Total(Rewards, GameResourceType.Coin);

    /// <summary>What belonged to a game that another one has replaced, such as another account's, is there no more.</summary>
    static List<Reward> Rewards
    {
        get
        {
            int game = PlayerSaveService.Instance.GameVersion;
            if (game != s_game) s_rewards.Clear();
            s_game = game;
            return s_rewards;
        }
    }

    public static void Add(IEnumerable<Reward> rewards)
    {
        Rewards.AddRange(rewards);
        RewardCoinCollector.LeaveOutAtOnce();
    }

    /// <summary>
    /// Adds whatever the player is given until the result is disposed. Minutes of lives and boosters among it begin to run when they
    /// are revealed.
    /// </summary>
    public static IDisposable AddAllGiven()
    {
        var given = new List<Reward>();
        var minutes = TimedRewards.DeferActivation();
        EconomyService.Instance.Given += Note;
        return new Deferral(() =>
        {
            EconomyService.Instance.Given -= Note;
            minutes.Dispose();
            if (given.Count > 0) Add(given);
        });

        void Note(Reward reward, EconomyTransaction transaction)
        {
            if (RewardTypes.IsPrize(reward.Type)) given.Add(reward);
        }
    }

    /// <summary>Reveals them as soon as the menu is quiet.</summary>
    public static void RevealSoon() => MenuFlows.Enqueue<PaidUnseenSequence>(isForced: true);

    public static List<Reward> Take()
    {
        var rewards = Reward.Aggregate(Rewards);
        s_rewards.Clear();
        return rewards;
    }
}

/// <summary>The small reveal of what was paid unseen.</summary>
public sealed class PaidUnseenSequence : BlockSequence, IMenuLoopUncounted, ICoinReveal
{
    public override string Name => nameof(PaidUnseenSequence);

    public override IReadOnlyList<ScreenSlot> Opens => [Hub.ShopResults];

    /// <summary>Those behind a "Thank you" are shown by that instead.</summary>
    long ICoinReveal.UnrevealedCoins =>
        PaidUnseen.Coins + (PurchaseFlowController.Instance != null ? PurchaseFlowController.Instance.PendingCoins : 0);

    static UIController Hub => UIController.Instance!;

    public override bool WillExecuteBlockAction() => true;

    public override bool CanExecuteSequence() => UIController.Instance != null && !PaidUnseen.IsEmpty;

    public override async Promise ExecuteSequenceAsync()
    {
        // The queue blocks input while a flow runs, and the player has to answer this one.
        using var unblocked = UIInputBlocker.Instance.SaveAndReset();

        // More may be paid meanwhile.
        while (!PaidUnseen.IsEmpty)
        {
            Hub.ShowShopResults(PaidUnseen.Take(), null, null);
            while (Hub.IsAnyBlockingUIShown) await Promise.YieldBeforeLateUpdate();
        }
    }
}
