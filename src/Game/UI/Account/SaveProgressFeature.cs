using System.Text.Json;

/// <summary>Players can sign in to keep their progress.</summary>
public static class SaveProgressFeature
{
    static readonly SaveProgressConfigDto s_defaults = new();

    /// <summary>The text that <see cref="s_config"/> was parsed from.</summary>
    static string? s_raw;

    static SaveProgressConfigDto s_config = s_defaults;

    public static bool Enabled => Config.Enabled;

    public static bool AppleEnabled => Config.Apple;

    public static bool GoogleEnabled => Config.Google;

    public static bool FacebookEnabled => Config.Facebook;

    public static SaveProgressConfigDto Config
    {
        get
        {
            string raw = Foundation.Config.Get("save_progress_config", "");
            if (raw != s_raw) (s_raw, s_config) = (raw, Parse(raw) ?? s_defaults);
            return s_config;
        }
    }

    /// <summary>Null if the text can't be parsed.</summary>
    public static SaveProgressConfigDto? Parse(string raw)
    {
        if (string.IsNullOrWhiteSpace(raw)) return null;
        try
        {
            return JsonSerializer.Deserialize<SaveProgressConfigDto>(raw, JsonSerializerOptions.Web);
        }
        catch (JsonException exception)
        {
            Log.Warning("[SaveProgress] Failed to parse save_progress_config: " + exception.Message);
            return null;
        }
    }
}

/// <summary>Whether, and with which accounts, players can keep their progress.</summary>
public sealed class SaveProgressConfigDto
{
    public bool Enabled { get; set; }

    public bool Apple { get; set; } = true;

    public bool Google { get; set; } = true;

    public bool Facebook { get; set; } = true;
}
