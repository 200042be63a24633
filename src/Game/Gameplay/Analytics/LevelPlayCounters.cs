namespace Core.Gameplay;

/// <summary>What the player has done, in an attempt or in one of its stages.</summary>
public sealed class LevelPlayCounters
{
    public const int BoosterCount = 5;

    public int MovesUsed { get; set; }

    public int ShotsFired { get; set; }

    /// <summary>Moves that brought nothing down.</summary>
    public int NoDamageMoves { get; set; }

    public long PlayTimeMs { get; set; }

    public int[] BoosterActivated { get; } = new int[BoosterCount];

    public int[] BoosterUsed { get; } = new int[BoosterCount];

    public int[] BoosterUsedUnlimited { get; } = new int[BoosterCount];

    public void Clear()
    {
        MovesUsed = ShotsFired = NoDamageMoves = 0;
        PlayTimeMs = 0;
        Array.Clear(BoosterActivated);
        Array.Clear(BoosterUsed);
        Array.Clear(BoosterUsedUnlimited);
    }

    public void CopyFrom(LevelPlayCounters other)
    {
        (MovesUsed, ShotsFired, NoDamageMoves, PlayTimeMs) =
            (other.MovesUsed, other.ShotsFired, other.NoDamageMoves, other.PlayTimeMs);
        other.BoosterActivated.CopyTo(BoosterActivated, 0);
        other.BoosterUsed.CopyTo(BoosterUsed, 0);
        other.BoosterUsedUnlimited.CopyTo(BoosterUsedUnlimited, 0);
    }

    public void SetDifference(LevelPlayCounters total, LevelPlayCounters baseline)
    {
        MovesUsed = total.MovesUsed - baseline.MovesUsed;
        ShotsFired = total.ShotsFired - baseline.ShotsFired;
        NoDamageMoves = total.NoDamageMoves - baseline.NoDamageMoves;
        PlayTimeMs = total.PlayTimeMs - baseline.PlayTimeMs;
        for (int i = 0; i < BoosterCount; i++)
        {
            BoosterActivated[i] = total.BoosterActivated[i] - baseline.BoosterActivated[i];
            BoosterUsed[i] = total.BoosterUsed[i] - baseline.BoosterUsed[i];
            BoosterUsedUnlimited[i] = total.BoosterUsedUnlimited[i] - baseline.BoosterUsedUnlimited[i];
        }
    }
}
