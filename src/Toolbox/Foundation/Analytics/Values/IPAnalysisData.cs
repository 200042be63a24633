/*
 * Holds location fields that are filled by name from a JSON answer or from the text saved in the
 * preferences. ReadFrom serves both sources, and SaveToCache writes the same names that it reads.
 * Status decides whether WriteToConfig passes the fields on, so the data must be read or loaded
 * before that call.
 */
using System.Text.Json;
using Engine.Device;

namespace Foundation;

/// <summary>The geolocation of the player's IP address, as far as it is known. Saved for the next start.</summary>
public sealed class IPAnalysisData
{
    const string CacheKey = "ip_analysis_data_json";
    const string ValidStatus = "valid";

    /// <summary>
    /// Each name here needs its case in Set and its member in SaveToCache, or the field is lost on
    /// the way.
    /// </summary>
    static readonly string[] s_keys = ["status", "countryCode", "region", "city"];

    /// <summary>
    /// A new object on each call, which counts as valid although its location fields still hold
    /// their initial text.
    /// </summary>
    public static IPAnalysisData Empty => new() { status = ValidStatus };

    public string status { get; private set; } = TalvenAnalytics.NULL_STR;

    public string countryCode { get; set; } = TalvenAnalytics.NULL_STR;

    public string region { get; set; } = TalvenAnalytics.NULL_STR;

    public string city { get; set; } = TalvenAnalytics.NULL_STR;

    public string country => countryCode;

    public bool IsValid => status == ValidStatus;

    public bool TryLoadFromCache()
    {
        string json = Preferences.GetText(CacheKey);
        if (json.Length == 0) return false;
        try
        {
            using var cached = JsonDocument.Parse(json);
            ReadFrom(json, cached.RootElement);
            // Replaces whatever status the saved text carried, so data that loads from the cache
            // counts as valid.
            status = ValidStatus;
            Log.Message(
                $"Loaded ip analysis data from cache: {json}\ncountryCode: {countryCode}\nregion: {region}\ncity: {city}");
            return true;
        }
        catch (Exception e)
        {
            Log.Exception(new InvalidDataException("Failed to load ip analysis data from cache", e));
            return false;
        }
    }

    public void SaveToCache()
    {
        // The member names become the JSON names, so renaming one of these properties breaks
        // reading it back.
        Preferences.SetText(CacheKey, JsonSerializer.Serialize(new { status, countryCode, region, city }));
        Preferences.Save();
    }

    /// <summary>Reads the fields that the answer contains; the others keep their values.</summary>
    /// <param name="json">The answer as it came, for the log.</param>
    public void ReadFrom(string json, JsonElement j)
    {
        foreach (string key in s_keys)
        {
            // Caught per key, so that one failing field doesn't keep the rest from being read.
            try
            {
                // A JSON null counts as present and becomes empty text; only a missing field keeps
                // its old value.
                if (j.TryGetProperty(key, out var value)) Set(key, value.ToString());
            }
            catch (Exception e)
            {
                Log.Exception(new InvalidDataException($"Failed to read {key} from ip analysis data: {json}", e));
            }
        }
    }

    /// <summary>For segmenting players by country. An unknown value never overwrites a known one.</summary>
    public void WriteToConfig()
    {
        if (!IsValid) return;
        Config.Set("ip_data_valid", true);
        Write("ip_country", countryCode);
        Write("ip_region", region);
        Write("ip_city", city);

        static void Write(string key, string value)
        {
            // Blank text is written only where the key doesn't exist yet: a stored "Oslo" survives
            // a blank city.
            if (!string.IsNullOrWhiteSpace(value) || !Config.Exists(key)) Config.Set(key, value);
        }
    }

    void Set(string key, string value)
    {
        switch (key)
        {
            case "status": status = value; break;
            case "countryCode": countryCode = value; break;
            case "region": region = value; break;
            case "city": city = value; break;
        }
    }
}
