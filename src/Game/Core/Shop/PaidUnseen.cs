using Core.Economy;
using Core.LiveOps;
using Core.UI;
using Engine.Loop;

namespace Core.Shop;

/// <summary>
/// Goods of offers that were paid while no round was there to show them: it was over, closed, locked or switched off. The menu
/// reveals them when it is quiet, or the "Thank you" of a purchase does.
/// </summary>
public static class PaidUnseen
{
    static readonly List<Reward> s_rewards = [];

    static PaidUnseen() => FreshStart.Add(s_rewards.Clear);

    public static bool IsEmpty => s_rewards.Count == 0;

    public static void Add(IEnumerable<Reward> rewards) => s_rewards.AddRange(rewards);

    /// <summary>Reveals them now, if the menu is there.</summary>
    public static void RevealSoon() => MenuFlows.Enqueue<PaidUnseenSequence>(isForced: true);

    public static List<Reward> Take()
    {
        var rewards = Reward.Aggregate(s_rewards);
        s_rewards.Clear();
        return rewards;
    }
}

/// <summary>The small reveal of what was paid unseen.</summary>
public sealed class PaidUnseenSequence : BlockSequence, IMenuLoopUncounted
{
    public override string Name => nameof(PaidUnseenSequence);

    public override IReadOnlyList<ScreenSlot> Opens => [Hub.ShopResults];

    static UIController Hub => UIController.Instance!;

    public override bool WillExecuteBlockAction() => true;

    public override bool CanExecuteSequence() =>
        UIController.Instance != null && !PaidUnseen.IsEmpty && !Hub.ShopResults.IsShown && !Hub.PurchaseCompletedUI.IsShown;

    public override async Promise ExecuteSequenceAsync()
    {
        // The queue blocks input while a flow runs, and the player has to answer this one.
        using var unblocked = UIInputBlocker.Instance.SaveAndReset();
        Hub.ShowShopResults(PaidUnseen.Take(), null, null);
        while (Hub.ShopResults.IsShown) await Promise.YieldBeforeLateUpdate();
    }
}
