using Core.Gameplay;
using Engine.Loop;

namespace Core.Shop;

/// <summary>
/// The moves that a level-end purchase in flight will add. The offer's page stores ("parks") them here, and the delivery grants
/// them.
/// </summary>
public static class LevelEndOfferMoves
{
    static int s_pending, s_ticket, s_grantedTicket;

    static LevelEndOfferMoves() => FreshStart.Add(static () => s_pending = s_ticket = s_grantedTicket = 0);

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
