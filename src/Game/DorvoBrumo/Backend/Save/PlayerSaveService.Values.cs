namespace DorvoBrumo.Backend.Save;

/// <summary>Reading and writing. Most of the game comes here through <see cref="Config"/>.</summary>
public sealed partial class PlayerSaveService
{
    const int MaxLoggedLength = 80;

    readonly HashSet<string> m_invalidKeysLogged = [];
    readonly HashSet<string> m_unreadableKeysLogged = [];
    readonly HashSet<string> m_checkedKeys = [];
    readonly Dictionary<string, string> m_lastLoggedLoads = [];

    /// <summary>Some keys are read every frame; this detects an unchanged value without formatting it.</summary>
    readonly Dictionary<string, object?> m_lastLoggedValues = [];

    public T? Load<T>(string key, T? defaultValue = default) => TryLoad(key, out T? value) ? value : defaultValue;

    public bool TryLoad<T>(string key, out T? value)
    {
        bool isFound = m_engine.TryLoad(key, out value);
        if (EnableKeyLogs) LogLoad(key, isFound, value);
        return isFound;
    }

    /// <summary>The value that was last agreed with the server, whatever has changed since.</summary>
    public bool TryLoadFromBaseSave<T>(string key, out T? value) => m_engine.TryLoadFromSave(key, out value);

    public bool KeyExists(string key) => m_engine.KeyExists(key);

    public void GetKeys(List<string> keys) => m_engine.GetKeys(keys);

    /// <summary>Dropped during a reset and in a build that must be updated.</summary>
    public void Save<T>(string key, T value)
    {
        // No warning for harmless writes: reloading code that writes back what it just read, an empty text for a key that the
        // save lacks, or a variable that is sent when the reset is over.
        if (IsResetting && (m_engine.TryLoad(key, out T? held) ? Equals(held, value) : value is "" || IsSyncedVariable(key)))
            return;
        if (IsRefused(nameof(Save), key)) return;
        if (m_checkedKeys.Add(key) && !IsSyncedKey(key))
            Log.Error($"[PlayerSaveService] '{key}' is written as progress, but no service declares it, so a reset would keep "
                + "its old value.");
        var result = m_engine.Set(key, value);
        if (EnableKeyLogs) Log.Message($"[PlayerSaveService] Save [{key}] = {Trunc(value)} -> {result}");
        OnMutation(key, result);
    }

    /// <inheritdoc cref="Save{T}"/>
    public void Delete(string key)
    {
        if (IsRefused(nameof(Delete), key)) return;
        var result = m_engine.Delete(key);
        if (EnableKeyLogs) Log.Message($"[PlayerSaveService] Delete [{key}] -> {result}");
        OnMutation(key, result);
    }

    bool IsSyncedVariable(string key) => Variables.Any(variable => variable.IsSynced && variable.ConfigName == key);

    static string Trunc(object? value)
    {
        string text = value?.ToString() ?? "null";
        return text.Length <= MaxLoggedLength ? text : $"{text[..MaxLoggedLength]}…({text.Length} chars)";
    }

    bool IsRefused(string operation, string key)
    {
        if (IsResetting && EnableLogs)
            Log.Warning($"[PlayerSaveService] {operation} refused while the remote save is being mirrored to disk. ({key})");
        else if (IsLockedForForcedUpdate && EnableKeyLogs)
            Log.Message($"[PlayerSaveService] {operation} refused: locked for the forced update. ({key})");
        return IsResetting || IsLockedForForcedUpdate || m_isClosed;
    }

    void OnMutation(string? key, PlayerSaveMutationResult result)
    {
        switch (result)
        {
            case PlayerSaveMutationResult.InvalidKey when m_invalidKeysLogged.Add(key ?? ""):
                Log.Error($"[PlayerSaveService] Player-save key is not allowed: '{key ?? "(null)"}'.");
                break;
            case PlayerSaveMutationResult.NullValue:
                Log.Exception(new ArgumentException(
                    $"[PlayerSaveService] Cannot save null value for key {key}. Use Delete() instead."));
                break;
            case PlayerSaveMutationResult.ChangedExistingNull:
                Log.Exception(new InvalidDataException(
                    $"[PlayerSaveService] Existing value for key {key} is null, overwriting."));
                OnJournalChanged();
                break;
            case PlayerSaveMutationResult.Changed:
                OnJournalChanged();
                break;
        }
    }

    void LogLoad<T>(string key, bool isFound, T value)
    {
        if (!isFound || !ImmutableScalar<T>.Is) m_lastLoggedValues.Remove(key);
        else if (m_lastLoggedValues.GetValueOrDefault(key) is T last && EqualityComparer<T>.Default.Equals(last, value)) return;
        else m_lastLoggedValues[key] = value;

        string text = isFound ? Trunc(value) : "<not in bag>";
        if (m_lastLoggedLoads.GetValueOrDefault(key) == text) return;
        m_lastLoggedLoads[key] = text;
        Log.Message($"[PlayerSaveService] Load [{key}] = {text}");
    }

    void OnConversionFailed(string key, Type wanted, object stored)
    {
        // Some keys are read in every frame.
        if (!EnableLogs || !m_unreadableKeysLogged.Add(key)) return;
        Log.Exception(new InvalidDataException(
            $"[PlayerSaveService] Failed to convert value for key {key} to {wanted.Name}. Actual type: {stored.GetType()}."));
    }
}
