namespace DorvoBrumo.Backend.Save;

/// <summary>Which settings are progress: those that are listed, those that services declare, and the synced variables.</summary>
sealed class SyncedSettings(PlayerSaveService save, PlayerSaveEngine engine)
{
    static IEnumerable<Variable> Variables => VariableService.Instance.Variables;

    static IEnumerable<string> KeysOfServices =>
        ServiceLoader.Instance!.Managers.OfType<ISyncedSettings>().SelectMany(static service => service.SyncedKeys);

    IEnumerable<string> NamedKeys => save.SyncedKeys.Concat(KeysOfServices)
        .Concat(Variables.Where(each => each.IsSynced).Select(each => each.ConfigName));

    public static bool IsVariable(string key) => Variables.Any(variable => variable.IsSynced && variable.ConfigName == key);

    public bool Contains(string? key) =>
        !string.IsNullOrEmpty(key) && PlayerSaveEngine.UnmapKey(key) is var local
        && (HasSyncedPrefix(local) || NamedKeys.Contains(local));

    /// <summary>The listed keys, plus the keys on disk or in the save that have a synced prefix.</summary>
    public List<string> List()
    {
        List<string> held = [];
        engine.GetKeys(held);
        GlobalSave.GetKeys(held);
        return [.. NamedKeys.Union(held.Where(HasSyncedPrefix))];
    }

    /// <summary>Copies the value from the cloud save to the disk.</summary>
    public void Mirror(string key)
    {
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
