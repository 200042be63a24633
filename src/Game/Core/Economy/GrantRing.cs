using System.Text.Json;

namespace Core.Economy;

/// <summary>The ids of the latest grants, saved across restarts and synced between devices, so that none is paid twice.</summary>
sealed class GrantRing
{
    const string Key = "economy_grant_ring";
    const int Size = 64;

    /// <summary>The oldest first; read on first use.</summary>
    List<string>? m_ids;

    List<string> Ids => m_ids ??= Read();

    public bool Contains(string id) => Ids.Contains(id);

    public void Add(string id)
    {
        Ids.Add(id);
        if (Ids.Count > Size) Ids.RemoveRange(0, Ids.Count - Size);
        Write();
    }

    /// <summary>Takes back the id of a grant that wasn't paid after all.</summary>
    public void Remove(string id)
    {
        if (Ids.Remove(id)) Write();
    }

    /// <summary>Drops the cached ids after the save was replaced.</summary>
    public void Forget() => m_ids = null;

    void Write() => Config.Set(Key, JsonSerializer.Serialize(Ids), ConfigFlags.Synced);

    static List<string> Read()
    {
        string json = Config.Get(Key, "");
        if (json == "") return [];
        try
        {
            return JsonSerializer.Deserialize<List<string>>(json) ?? [];
        }
        catch (JsonException exception)
        {
            Log.Exception(exception);
            return [];
        }
    }
}
