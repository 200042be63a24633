using System.Diagnostics.CodeAnalysis;

namespace DorvoBrumo.Backend.Save;

/// <summary>
/// Routes every read and write of <see cref="Config"/> with <see cref="ConfigFlags.Sync"/> to the cloud save, whose values win
/// over those on the disk, also offline.
/// </summary>
sealed class PlayerSaveConfigRepository(PlayerSaveService save) : IConfigReader, IConfigWriter
{
    public int Order => -5;

    public ConfigFlags RequiredFlags => ConfigFlags.Sync;

    public ConfigFlags RequiredReadFlags => ConfigFlags.Sync;

    public bool SupportsGenericWrites => true;

    public void GetKeys(List<string> keys) => save.GetKeys(keys);

    public bool TryRead(string key, [NotNullWhen(true)] out string? value) => save.TryLoad(key, out value) && value != null;

    // Value types skip the null check, which would box them on every read.
    public bool TryRead<T>(string key, [MaybeNullWhen(false)] out T value) =>
        save.TryLoad(key, out value!) && (typeof(T).IsValueType || value != null);

    public bool KeyExists(string key) => save.KeyExists(key);

    /// <summary>Never called: texts come through the generic method, too.</summary>
    public void Write(string key, string value, ConfigFlags flags) { }

    public void Write<T>(string key, T value, ConfigFlags flags) => save.Save(key, value);

    /// <summary>A reset copies the values from here to the disk, which holds the old progress until then.</summary>
    public bool Requires(string key) => !save.IsResetting && !save.IsSwitchResetPending && save.KeyExists(key);

    /// <summary>A deletion carries no flags, so it also comes for keys that were never synced and could not be.</summary>
    public void Delete(string key)
    {
        if (save.KeyExists(key)) save.Delete(key);
    }
}
