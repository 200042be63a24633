namespace Core.Events;

/// <summary>A level is as good as won: its last toys are falling.</summary>
public struct LevelSuccessEarlyEvent : IEvent
{
    public readonly bool IsConsumed => false;

    public int CompletedLevel { get; set; }

    public int LeftMoves { get; set; }

    public LevelDifficulty Difficulty { get; set; }
}
