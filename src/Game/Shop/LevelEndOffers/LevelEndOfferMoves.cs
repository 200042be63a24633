using System.Globalization;
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Core.Shop;

/// <summary>
/// The moves of a level-end purchase. They belong to its goods: they go into the attempt for which they were bought, or are paid as
/// the coins that playing on had cost. While the offer's page waits for them, they are stored ("parked") here as well.
/// </summary>
public static class LevelEndOfferMoves
{
    static int s_pending, s_ticket, s_grantedTicket;

    /// <param name="price">In coins, for as many moves.</param>
    /// <param name="ticket">Of the page that has parked them.</param>
    public static PurchaseGoods GoodsOf(IEnumerable<Reward> shown, int moves, int price, int ticket) => new()
    {
        Shown = ShopProductRegistrar.ToRecord(shown),
        Companions = ShopProductRegistrar.ToRecord(price > 0 ? [new Reward(GameResourceType.Coin, price)] : []),
        Note = $"{moves}/{ticket}/{LevelController.SessionId}",
    };

    /// <summary>All that has to be paid now.</summary>
    /// <param name="isPageWaiting">The offer's page is still there, and shows them.</param>
    public static List<Reward> TakeGoods(PurchaseGoods? goods, out int moves, out bool isPageWaiting)
    {
        var rewards = ShopProductRegistrar.FromRecord(goods?.Shown);
        (moves, isPageWaiting) = (0, false);
        if (goods?.Note?.Split('/') is not [var count, var ticket, var attempt] || !IsRunning(attempt))
            return [.. rewards, .. ShopProductRegistrar.FromRecord(goods?.Companions)];
        moves = int.Parse(count, CultureInfo.InvariantCulture);
        isPageWaiting = s_pending > 0 && ticket == s_ticket.ToString(CultureInfo.InvariantCulture);
        if (isPageWaiting) Take();
        return [.. rewards, new Reward(GameResourceType.Moves, moves)];
    }

    static bool IsRunning(string attempt) => attempt.Length > 0 && attempt == LevelController.SessionId
        && LevelController.Instance != null && LevelController.Instance.State is not (AttemptState.Won or AttemptState.Lost);

    /// <returns>The ticket, never 0.</returns>
    public static int Park(int moves)
    {
        s_pending = moves;
        return ++s_ticket;
    }

    /// <summary>Does nothing once a newer purchase has parked moves of its own.</summary>
    public static void Cancel(int ticket)
    {
        if (ticket == s_ticket) s_pending = 0;
    }

    public static int Take()
    {
        int moves = s_pending;
        s_pending = 0;
        if (moves > 0) s_grantedTicket = s_ticket;
        return moves;
    }

    /// <summary>None if the attempt is over that they were meant for.</summary>
    public static int TakeForAttempt()
    {
        int moves = Take();
        return string.IsNullOrEmpty(LevelController.SessionId) ? 0 : moves;
    }

    public static bool WasGranted(int ticket) => ticket != 0 && ticket == s_grantedTicket;
}
