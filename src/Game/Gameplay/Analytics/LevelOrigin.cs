namespace Core.Gameplay;

/// <summary>Where the level of an attempt came from.</summary>
/// <param name="Source">"builtin", "remote" or "prefab_fallback".</param>
/// <param name="Pack">The level pack, empty for the game's own levels.</param>
/// <param name="LoopSeed">The seed that swapped the toys of a repeated level; 0 if none were swapped.</param>
public readonly record struct LevelOrigin(
    string Collection, int Index, string Source, string Pack, string? PackTimestamp,
    string? PackName, int LoopIndex, int LoopSeed)
{
    public static readonly LevelOrigin None = new("", 0, "", "", null, null, 0, 0);

    public void WriteSource(AnalyticsEvent evt, string? contentHash)
    {
        evt.AddParameter(new("level_collection", Collection));
        evt.AddParameter(new("level_index", Index));
        evt.AddParameter(new("level_source", Source));
        evt.AddParameter(new("level_pack", Pack));
        evt.AddParameter(EventParameter.NullableString("level_pack_timestamp", PackTimestamp));
        evt.AddParameter(EventParameter.NullableString("level_pack_name", PackName));
        evt.AddParameter(new("level_content_hash", contentHash ?? ""));
    }

    public void WriteLoop(AnalyticsEvent evt)
    {
        evt.AddParameter(new("loop_index", LoopIndex));
        evt.AddParameter(new("loop_swap_seed", LoopSeed));
    }
}
