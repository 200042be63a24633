namespace Foundation;

/// <summary>How hard a level is; picks its reward.</summary>
public enum LevelDifficulty
{
    Normal = 0,
    Hard = 1,
    SuperHard = 2,
}
