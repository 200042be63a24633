using System.Globalization;
using System.Text.Json;
using Engine.Device;

namespace Core.Gameplay;

/// <summary>What analytics reports about the pack in use.</summary>
public static partial class RemoteLevels
{
    /// <summary>Empty for the game's own levels.</summary>
    public static string ActivePackId() => LevelSource.Root is { } root ? Short(CommittedSha(root)) : "";

    /// <summary>When the pack was made, if it says so.</summary>
    public static string? ActivePackTimestamp()
    {
        if (LevelSource.Root is not { } root) return null;
        try
        {
            string path = Path.Combine(root, "metadata.json");
            if (!File.Exists(path)) return null;
            using var metadata = JsonDocument.Parse(File.ReadAllText(path));
            var time = DateTimeOffset.FromUnixTimeMilliseconds(metadata.RootElement.GetProperty("exported_at").GetInt64());
            return time.UtcDateTime.ToString("yyyy-MM-dd_HH-mm-ss_fff", CultureInfo.InvariantCulture);
        }
        catch (Exception)
        {
            return null;
        }
    }

    public static string? ActivePackName()
    {
        if (LevelSource.Root is not { } root || CommittedSha(root) is not { } sha) return null;
        string name = Preferences.GetText(PackNamePrefix + sha.ToLowerInvariant());
        return name.Length > 0 ? name : null;
    }
}
