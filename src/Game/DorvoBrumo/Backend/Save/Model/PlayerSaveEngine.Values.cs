/*
 * Looks up and changes the player's values across three layers: the Journal, then Sent, which may
 * be null, then Save. TryLoad goes from newest to oldest, and a deletion mark in Journal or Sent
 * hides the layers below it. Set and Delete write only to the Journal and keep a key either in its
 * data or among its deletion marks, not in both. Lookups and changes take the game's keys, and
 * MapKey turns them into those of the save.
 */
using System.Diagnostics.CodeAnalysis;

namespace DorvoBrumo.Backend.Save;

/// <summary>Reads through the three layers, and writes into the journal.</summary>
public sealed partial class PlayerSaveEngine
{
    public const string CurrentLevelKey = "Int_CurrentLevel";

    // The server reads these two itself, under names of its own.
    const string WinStreakKey = "current_win_streak";
    const string BagLevelKey = "level";
    const string BagWinStreakKey = "win_streak";

    /// <summary>
    /// Gets the game's key, the requested type and the stored value that didn't convert.
    /// </summary>
    readonly Action<string, Type, object>? m_conversionFailed;

    /// <summary>Maps the game's key for a value to its key in the save.</summary>
    public static string MapKey(string key) => key switch
    {
        CurrentLevelKey => BagLevelKey,
        WinStreakKey => BagWinStreakKey,
        _ => key,
    };

    /// <summary>
    /// The inverse of MapKey for the renamed keys. The two switches must change together, or
    /// GetKeys would list names under which the game doesn't know its values.
    /// </summary>
    public static string UnmapKey(string bagKey) => bagKey switch
    {
        BagLevelKey => CurrentLevelKey,
        BagWinStreakKey => WinStreakKey,
        _ => bagKey,
    };

    /// <summary>The server's database rejects such keys.</summary>
    public static bool IsInvalidKey([NotNullWhen(false)] string? key) =>
        string.IsNullOrEmpty(key) || key.Contains('.') || key[0] == '$';

    /// <summary>
    /// Reads from the newest layer whose value converts to <typeparamref name="T"/>. A stored null is found as the default.
    /// </summary>
    public bool TryLoad<T>(string? key, out T? value)
    {
        value = default;
        if (string.IsNullOrEmpty(key)) return false;
        string bagKey = MapKey(key);
        // Save or Sent may still hold the old value, so reading on would bring a deleted key back.
        if (Journal.DeletedKeys.Contains(bagKey)) return false;
        if (TryRead(Journal.Data, bagKey, out value)) return true;
        if (Sent != null && Sent.DeletedKeys.Contains(bagKey)) return false;
        // && binds tighter than ||, so Save is read if Sent is null or has no usable value.
        return Sent != null && TryRead(Sent.Data, bagKey, out value) || TryRead(Save.Data, bagKey, out value);
    }

    public bool TryLoadFromSave<T>(string key, out T? value) => TryRead(Save.Data, MapKey(key), out value);

    public bool KeyExists(string? key) => TryLoad(key, out object? _);

    public bool IsInSaveOrJournal(string key)
    {
        string bagKey = MapKey(key);
        // Unlike KeyExists, this is also true for a key whose deletion waits in the journal; Sent
        // isn't consulted.
        return Save.Data.ContainsKey(bagKey) || Journal.Data.ContainsKey(bagKey) || Journal.DeletedKeys.Contains(bagKey);
    }

    /// <summary>Appends those that the list lacks.</summary>
    public void GetKeys(List<string> keys)
    {
        string[] bagKeys = [.. Journal.Data.Keys, .. Sent?.Data.Keys.AsEnumerable() ?? [], .. Save.Data.Keys];
        // KeyExists drops the deleted keys, and Except removes duplicates between layers as well
        // as keys already listed. The result is gathered in an array first, since the query reads
        // the list that AddRange changes.
        keys.AddRange([.. bagKeys.Where(KeyExists).Select(UnmapKey).Except(keys)]);
    }

    public PlayerSaveMutationResult Set<T>(string? key, T value)
    {
        if (value == null) return PlayerSaveMutationResult.NullValue;
        if (IsInvalidKey(key)) return PlayerSaveMutationResult.InvalidKey;

        var result = PlayerSaveMutationResult.Changed;
        // A list may be the stored one itself, changed in place.
        if (!typeof(T).IsArray && !typeof(T).IsGenericType && TryLoad(key, out T? current))
        {
            // TryLoad found a stored null. Replacing it is a change, but one reported with a
            // result of its own.
            if (current == null) result = PlayerSaveMutationResult.ChangedExistingNull;
            else if (current.Equals(value)) return PlayerSaveMutationResult.Unchanged;
        }

        OpenJournal();
        // A deletion mark left in place would make TryLoad stop before it reaches the new value.
        Journal.DeletedKeys.Remove(MapKey(key));
        Journal.Data[MapKey(key)] = value;
        return result;
    }

    public PlayerSaveMutationResult Delete(string? key)
    {
        if (IsInvalidKey(key)) return PlayerSaveMutationResult.InvalidKey;
        string bagKey = MapKey(key);
        bool isHeld = Save.Data.ContainsKey(bagKey) || Journal.Data.ContainsKey(bagKey) || Sent?.Data.ContainsKey(bagKey) == true;
        // Deleting a key that no layer holds, or that is already marked, returns here and so opens
        // no journal.
        if (!isHeld || Journal.DeletedKeys.Contains(bagKey)) return PlayerSaveMutationResult.Unchanged;

        OpenJournal();
        Journal.Data.Remove(bagKey);
        // Removing the journal's own value isn't enough: if Save holds 5 and the journal 7, the 5
        // would show again without the mark.
        Journal.DeletedKeys.Add(bagKey);
        return PlayerSaveMutationResult.Changed;
    }

    void OpenJournal()
    {
        // Further changes to an open journal keep its UpdateId; a new one is drawn only if none is
        // open.
        if (!HasJournal) Journal.UpdateId = NewUpdateId();
    }

    bool TryRead<T>(Dictionary<string, object?> layer, string bagKey, out T? value)
    {
        value = default;
        if (!layer.TryGetValue(bagKey, out object? stored)) return false;
        if (stored == null || SavedValues.TryConvert(stored, out value)) return true;
        // A value that doesn't convert is reported and counts as missing in this layer, so TryLoad
        // goes on to an older one.
        m_conversionFailed?.Invoke(UnmapKey(bagKey), typeof(T), stored);
        return false;
    }
}
