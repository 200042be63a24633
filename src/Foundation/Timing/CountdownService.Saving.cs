using System.Text.Json;

namespace Foundation.Timing;

/// <summary>Where persistent countdowns are kept: each under a key of its own, and a list of their names.</summary>
public sealed partial class CountdownService
{
    const string KeyPrefix = "countdown_v2_";
    const string NamesKey = "active_countdown_keys";
    const char NameEnd = '%';

    long m_movedMs;
    int m_saveVersion;

    /// <summary>Right after the clocks, so that nobody starts a countdown before the saved ones are known.</summary>
    public override int ExecutionOrder => -10;

    public bool DataLoaded { get; private set; }

    public override void OnCreate()
    {
        base.OnCreate();
        Reload();
    }

    /// <summary>Takes the countdowns as they are stored; those that aren't persistent end.</summary>
    public void Reload()
    {
        (m_movedMs, m_saveVersion) = (GameClock.MovedMs, GameClock.SaveVersion);
        m_activeCountdowns.Clear();
        string names = Config.Get(NamesKey, "");
        Log.Message("[CountdownService] Loading saved countdowns: " + names);
        foreach (string name in names.Split(NameEnd, StringSplitOptions.RemoveEmptyEntries))
        {
            if (Load(name) is { } countdown) m_activeCountdowns[name] = countdown;
        }

        MigrateLegacyCountdowns();
        SaveNames();
        DataLoaded = true;
    }

    /// <summary>After the clock was set: what is saved has moved along already.</summary>
    void FollowClock()
    {
        long byMs = GameClock.MovedMs - m_movedMs;
        (m_movedMs, m_saveVersion) = (GameClock.MovedMs, GameClock.SaveVersion);
        foreach (var (name, countdown) in m_activeCountdowns.ToArray())
        {
            if (!countdown.IsPersistent) countdown.Move(byMs);
            else if (Load(name) is { } moved) m_activeCountdowns[name] = moved;
        }
    }

    static string KeyOf(string name) => KeyPrefix + name;

    CountdownData? Load(string name)
    {
        string json = Config.Get(KeyOf(name), "");
        if (json.Length == 0) return null;
        try
        {
            return JsonSerializer.Deserialize<CountdownData>(json);
        }
        catch (JsonException e)
        {
            Log.Error($"[CountdownService] Failed to deserialize countdown data for {name}: {e.Message}");
            return null;
        }
    }

    /// <summary>Reaches the disk at once: a killed program must not give a reward twice.</summary>
    void SaveIfPersistent(string name, CountdownData countdown)
    {
        if (!countdown.IsPersistent) return;
        Config.Set(KeyOf(name), JsonSerializer.Serialize(countdown), ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }

    void SaveNames()
    {
        var names = StringBuilderPool.Get();
        foreach (var (name, countdown) in m_activeCountdowns)
        {
            if (countdown.IsPersistent) names.Append(name).Append(NameEnd);
        }
        Config.Set(NamesKey, StringBuilderPool.GetStringAndRelease(names), ConfigFlags.Synced);
    }
}
