namespace Core.Gameplay;

/// <summary>Which attempt an event belongs to.</summary>
public readonly record struct LevelAttemptRef(
    string? GameGuid, int Level, int Difficulty, int AttemptNumber, int StageCount, string? ContentHash)
{
    public void WriteHead(AnalyticsEvent evt)
    {
        evt.AddParameter(new("game_guid", GameGuid ?? ""));
        evt.AddParameter(new("level", Level));
        evt.AddParameter(new("difficulty", Difficulty));
        evt.AddParameter(new("attempt_number", AttemptNumber));
        evt.AddParameter(new("level_content_hash", ContentHash ?? ""));
    }
}
