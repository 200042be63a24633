using Core.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>A flow of the league; none runs while the player is offline.</summary>
public abstract class BrumoLeagueSequence(string name) : FeatureSequence<BrumoLeagueService>
{
    public sealed override string Name => "BrumoLeague_" + name;

    public override IReadOnlyList<ScreenSlot> Opens => [Hub.BrumoLeagueUI];

    /// <summary>A result that won nothing is shown only to a player who asks for it.</summary>
    protected static bool MayShowResult =>
        !Feature.HasEmptyResult || LiveOpsSessionPhase.IsPlayerResolve(BrumoLeagueService.QueueKey);

    protected sealed override bool CanShow => BrumoLeagueOnlineGate.IsOnline && Feature.IsUnlocked;

    public override string? FindRefusal() => BrumoLeagueOnlineGate.IsOnline ? base.FindRefusal() : "the player is offline";
}
