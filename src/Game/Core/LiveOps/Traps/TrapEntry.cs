namespace Core.LiveOps.Traps;

/// <summary>An entrant of a run. It stands on the stations below its elimination step.</summary>
public readonly record struct TrapEntry(bool IsPlayer, int IconIndex, int FrameIndex, int EliminationStep)
{
    public bool IsAliveAt(int progress) => progress < EliminationStep;
}
