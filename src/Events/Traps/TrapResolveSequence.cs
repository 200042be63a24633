using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.Traps;

/// <summary>Shows the hops and the outcome that a run still owes the player, pays a win, and invites to the next run.</summary>
/// <typeparam name="TStart">The flow of that invitation.</typeparam>
public abstract class TrapResolveSequence<T, TStart>
    : FeatureSequence<T> where T : Service<T>, ITrapEvent where TStart : BlockSequence
{
    protected abstract ResultsSlot Results { get; }

    /// <summary>Null unless a won run waits for its pay.</summary>
    protected abstract int? OwedCoins { get; }

    protected abstract FeatureScreen OpenScreen();

    /// <returns>False if the prize stays owed.</returns>
    protected abstract bool Pay();

    /// <summary>The flow is over, however it ended.</summary>
    protected virtual void OnFinished() { }

    protected sealed override async Promise RunAsync()
    {
        try
        {
            await WaitWhileShownAsync(OpenScreen());
            if (OwedCoins is { } coins) await PayAsync(coins);
        }
        finally
        {
            OnFinished();
            Feature.Tick();
            InviteToNext<TStart>();
        }
    }

    async Promise PayAsync(int coins)
    {
        Reward[] prize = [new(GameResourceType.Coin, coins)];
        Results.Show(prize, onClaim: null, onClosed: null);
        if (Pay()) Results.HoldCoins();
        await WaitWhileShownAsync(Results);
    }
}
