/*
 * Changes the league's state by hand: it resets it, switches the tier or adds points to the player
 * or the bots. Each change goes straight into State and is then saved and announced. The methods
 * that add points do nothing without an active lobby.
 */
using Engine.Maths;

namespace Core.LiveOps.BrumoLeague;

/// <summary>For the options panel.</summary>
public sealed partial class BrumoLeagueService
{
    public void DebugResetEvent()
    {
        (LastWinPoints, State) = (0, new BrumoLeagueState());
        SaveTickAndNotify();
    }

    public void DebugSetTier(BrumoLeagueTier tier)
    {
        State.Tier = tier;
        State.ClearWeek();
        SaveTickAndNotify();
    }

    public void DebugAddPoints(int amount)
    {
        if (!HasActiveLobby) return;
        State.Participated |= amount > 0;
        AddPoints(amount);
        SaveAndNotify();
    }

    public void DebugAddBotPoints(int maxPerBot)
    {
        if (!HasActiveLobby) return;
        RefreshSimulation();
        int maxPoints = BrumoLeagueConfig.MaxPoints;
        var bots = State.Bots.FindAll(bot => bot.Points < maxPoints);
        foreach (var bot in bots)
        {
            // The 1L makes the sum a long, so it can't overflow before the cap applies.
            bot.Points = (int)Math.Min(maxPoints, bot.Points + 1L + Rng.Shared.Below(Math.Max(1, maxPerBot)));
            bot.LastProgressMs = NowMs;
        }

        if (bots.Count > 0) SaveAndNotify();
    }
}
