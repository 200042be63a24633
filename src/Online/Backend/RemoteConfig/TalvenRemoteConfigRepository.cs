using System.Diagnostics.CodeAnalysis;

namespace DorvoBrumo.Backend;

/// <summary>Lets <see cref="Config"/> read the server's settings, which are kept as texts in a file of their own.</summary>
public sealed class TalvenRemoteConfigRepository : IConfigReader, IDisposable
{
    public TalvenRemoteConfigRepository(string fileName, int order)
    {
        Order = order;
        File = new JsonSaveFile(fileName);
        File.Open();
    }

    public JsonSaveFile File { get; }

    public int Order { get; }

    public ConfigFlags RequiredFlags => ConfigFlags.None;

    public ConfigFlags RequiredReadFlags => ConfigFlags.None;

    public void GetKeys(List<string> keys) => File.GetKeys(keys);

    public bool TryRead(string key, [NotNullWhen(true)] out string? value) => (value = File.ReadString(key)) != null;

    public bool KeyExists(string key) => File.HasKey(key);

    /// <summary>A copy of all that the file holds.</summary>
    public Dictionary<string, string> ReadAll()
    {
        var keys = new List<string>();
        File.GetKeys(keys);
        return keys.ToDictionary(key => key, key => File.ReadString(key)!);
    }

    public void NotifyAllValues()
    {
        foreach (var (key, value) in ReadAll()) Config.NotifyValueAvailable(this, key, value);
    }

    public void Dispose() => File.Dispose();
}
