using System.Text.Json;

namespace Runner;

/// <summary>How many seconds each job took the last time.</summary>
sealed class Durations(string file)
{
    readonly Dictionary<string, double> m_seconds = Read(file);

    /// <summary>The job's last duration; infinite for a new job, so that it starts first.</summary>
    public double Of(string job) => m_seconds.GetValueOrDefault(job, double.PositiveInfinity);

    public void Save(IEnumerable<Outcome> outcomes)
    {
        foreach (var outcome in outcomes) m_seconds[outcome.Name] = outcome.Seconds;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, JsonSerializer.Serialize(m_seconds));
    }

    static Dictionary<string, double> Read(string file)
    {
        try { return JsonSerializer.Deserialize<Dictionary<string, double>>(File.ReadAllText(file)) ?? []; }
        catch (Exception e) when (e is IOException or JsonException) { return []; }
    }
}
