using System.Diagnostics.CodeAnalysis;

namespace Foundation;

/// <summary>The settings that survive a restart, in the global save.</summary>
sealed class DiskSaveConfigRepository : IConfigReader, IConfigWriter
{
    public int Order => 0;

    public ConfigFlags RequiredFlags => ConfigFlags.Persistent;

    public ConfigFlags RequiredReadFlags => ConfigFlags.Persistent;

    public void GetKeys(List<string> keys)
    {
        GlobalSave.GetKeys(keys);
        keys.RemoveAll(static key => key.StartsWith(GlobalSave.PrivatePrefix, StringComparison.Ordinal));
    }

    public bool TryRead(string key, [NotNullWhen(true)] out string? value) => (value = GlobalSave.ReadString(key)) != null;

    public bool KeyExists(string key) => GlobalSave.HasKey(key);

    public void Write(string key, string value, ConfigFlags flags) => GlobalSave.WriteString(key, value);

    public void Delete(string key) => GlobalSave.DeleteKey(key);
}
