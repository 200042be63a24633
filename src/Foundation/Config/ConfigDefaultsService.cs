using Engine.Objects;

namespace Foundation;

/// <summary>Sets the shipped defaults before anybody reads a setting. Any saved, synced or remote value wins over them.</summary>
public sealed class ConfigDefaultsService : Service<ConfigDefaultsService>
{
    [Authored] public List<ConfigEntry> Entries { get; set; } = [];

    /// <summary>What the features ship, each in a file of its own.</summary>
    [Authored] public List<ConfigDefaults> Features { get; set; } = [];

    public override int ExecutionOrder => -1_000_000;

    public override void OnCreate()
    {
        base.OnCreate();
        var text = StringBuilderPool.Get().Append("[ConfigDefaultsService] ConfigDefaults: ↓\n");
        foreach (var entry in Entries.Concat(Features.SelectMany(static feature => feature.Entries)))
        {
            Config.Set(entry.Key, entry.Value, ConfigFlags.DontSave);
            text.Append($" → \"{entry.Key}\" = \"{entry.Value}\"\n");
        }
        Log.Message(StringBuilderPool.GetStringAndRelease(text));
    }
}

/// <summary>The settings that one feature ships, for the <see cref="ConfigDefaultsService"/>.</summary>
public sealed class ConfigDefaults : DataAsset
{
    [Authored] public List<ConfigEntry> Entries { get; set; } = [];
}
