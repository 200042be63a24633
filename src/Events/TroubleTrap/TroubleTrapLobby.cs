using Core.LiveOps.Traps;

namespace Core.LiveOps.TroubleTrap;

/// <summary>Picks the few of a lobby that are drawn.</summary>
public static class TroubleTrapLobby
{
    /// <summary>
    /// The player, then those who hop on, then those who sink. The player takes one of the places of either kind.
    /// </summary>
    public static List<TrapEntry> GetStepEntries(string? eventId, int[] eliminationSteps, TroubleTrapConfig config,
        int previousProgress, int currentProgress, bool playerAlive, int playerIconIndex, int playerFrameIndex)
    {
        var bots = TrapLobby.CrowdOrder(eventId, eliminationSteps.Length, currentProgress)
            .Select(bot => TrapLobby.MakeBotEntry(eventId, bot, eliminationSteps)).ToList();
        return
        [
            new(true, playerIconIndex, playerFrameIndex, playerAlive ? TrapLobby.Never : Math.Max(1, currentProgress)),
            .. bots.Where(bot => bot.IsAliveAt(currentProgress)).Take(config.StepSuccessEntryCount - (playerAlive ? 1 : 0)),
            .. bots.Where(bot => bot.IsAliveAt(previousProgress) && !bot.IsAliveAt(currentProgress))
                .Take(config.StepFailEntryCount - (playerAlive ? 0 : 1)),
        ];
    }

    /// <summary>All who share the prize.</summary>
    public static List<TrapEntry> GetWinnerEntries(
        string? eventId, int[] eliminationSteps, bool playerWon, int playerIconIndex, int playerFrameIndex)
    {
        var winners = Enumerable.Range(0, eliminationSteps.Length).Where(bot => eliminationSteps[bot] == TrapLobby.Never)
            .Select(bot => TrapLobby.MakeBotEntry(eventId, bot, eliminationSteps)).ToList();
        if (playerWon) winners.Insert(0, new TrapEntry(true, playerIconIndex, playerFrameIndex, TrapLobby.Never));
        return winners;
    }
}
