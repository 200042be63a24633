using System.Text.Json;

namespace Foundation.Timing;

/// <summary>Where persistent clocks are kept: each under its own name, and a list of the names.</summary>
public sealed partial class ClockService
{
    const string LastUpdateTimeKey = "ClockManager_LastUpdateTime";
    const string ClockNamesKey = "ClockManager_ClockNames";
    const string NameEnd = "%!%";

    /// <summary>When the clocks last advanced, or the player came back.</summary>
    public long LastUpdateTime { get; private set; }

    public override void OnCreate()
    {
        base.OnCreate();
        Reload();
    }

    /// <summary>Takes the clocks as they are stored; those that aren't persistent end.</summary>
    public void Reload()
    {
        LastUpdateTime = Config.Get(LastUpdateTimeKey, Now);
        m_accumulatedDeltaTime = 0;
        m_clocks.Clear();
        foreach (string name in Config.Get(ClockNamesKey, "").Split(NameEnd, StringSplitOptions.RemoveEmptyEntries))
        {
            if (Load(name) is not { } clock) continue;
            clock.Name = name;
            if (!m_clocks.TryAdd(name, clock))
                Log.Warning($"ClockManager.LoadPersistentClocks: Clock with name {name} already exists. Skipping.");
        }
    }

    static Clock? Load(string name)
    {
        string json = Config.Get(name, "");
        if (json.Length == 0) return null;
        try
        {
            return JsonSerializer.Deserialize<Clock>(json);
        }
        catch (JsonException e)
        {
            Log.Exception(new InvalidDataException($"Clock {name} can't be read and starts anew.", e));
            return null;
        }
    }

    static void Save(Clock clock) => Config.Set(clock.Name, JsonSerializer.Serialize(clock));

    void SaveLastUpdateTime() => Config.Set(LastUpdateTimeKey, LastUpdateTime);

    void SaveNames()
    {
        var names = StringBuilderPool.Get();
        foreach (var clock in m_clocks.Values)
        {
            if (clock.IsPersistent) names.Append(clock.Name).Append(NameEnd);
        }
        Config.Set(ClockNamesKey, StringBuilderPool.GetStringAndRelease(names));
    }
}
