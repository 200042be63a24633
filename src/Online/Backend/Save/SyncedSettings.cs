namespace DorvoBrumo.Backend.Save;

/// <summary>
/// Which settings are progress: those that were ever written as such or have come with a server's save, the synced variables, and the
/// listed ones.
/// </summary>
sealed class SyncedSettings(PlayerSaveService save, PlayerSaveEngine engine)
{
    /// <summary>Before the key of a setting that was written as progress. Its value doesn't matter.</summary>
    const string KnownPrefix = GlobalSave.PrivatePrefix + "progress_";

    static IEnumerable<Variable> Variables => VariableService.Instance.Variables;

    IEnumerable<string> NamedKeys => save.SyncedKeys.Concat(Variables.Where(each => each.IsSynced).Select(each => each.ConfigName));

    public static bool IsVariable(string key) => Variables.Any(variable => variable.IsSynced && variable.ConfigName == key);

    public bool Contains(string? key) =>
        !string.IsNullOrEmpty(key) && PlayerSaveEngine.UnmapKey(key) is var local
        && (HasSyncedPrefix(local) || NamedKeys.Contains(local) || GlobalSave.HasKey(KnownPrefix + local));

    public void Remember(string key)
    {
        if (!Contains(key)) GlobalSave.WriteBool(KnownPrefix + key, true);
    }

    /// <summary>All that the cloud save or the disk may hold.</summary>
    public List<string> List()
    {
        List<string> saved = [], onDisk = [];
        engine.GetKeys(saved);
        GlobalSave.GetKeys(onDisk);
        return [.. NamedKeys.Union(saved).Union(onDisk.Where(Contains))];
    }

    /// <summary>Copies the value from the cloud save to the disk.</summary>
    public void Mirror(string key)
    {
        Remember(key);
        object? value = engine.TryLoad(key, out object? saved) && saved != null ? saved
            : Variables.Where(each => each.ConfigName == key).Select(each => each.GetDefaultValueAsObject()).FirstOrDefault();
        if (value != null) Config.Set(key, SavedValues.ToText(value));
        else Config.Delete(key);
    }

    /// <summary>A synced variable that the server's save lacks is sent with its default.</summary>
    public void RewriteVariables()
    {
        foreach (var variable in Variables)
        {
            if (variable.IsSynced && !engine.KeyExists(variable.ConfigName)) variable.SetToConfig(reloadFirst: true);
        }
    }

    bool HasSyncedPrefix(string key) => save.SyncedPrefixes.Exists(prefix => key.StartsWith(prefix, StringComparison.Ordinal));
}
