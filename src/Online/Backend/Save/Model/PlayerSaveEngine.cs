using System.Diagnostics.CodeAnalysis;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>
/// The rules of the cloud save, without disk, network or clock. Its values lie in three layers: the save that was last agreed with
/// the server, one update that was sent and isn't answered yet, and the journal of what has changed since.
/// </summary>
public sealed class PlayerSaveEngine
{
    public const string CurrentLevelKey = PlayerLevel.Key;
    const string WinStreakKey = "current_win_streak";

    /// <summary>The server reads level and win streak itself, under names of its own.</summary>
    const string BagLevelKey = "level", BagWinStreakKey = "win_streak";
    const int FormatVersion = 1;
    const float MaxBackoffSeconds = 8;

    readonly Action<string, Type, object>? m_conversionFailed;
    bool m_flushInFlight;

    /// <param name="conversionFailed">Called with the key, the wanted type and the stored value when a conversion fails.</param>
    public PlayerSaveEngine(
        PlayerSave? save = null, PlayerSaveUpdate? journal = null, PlayerSaveUpdate? sent = null,
        Action<string, Type, object>? conversionFailed = null)
    {
        m_conversionFailed = conversionFailed;
        (Save, Journal) = (Normalize(save), Normalize(journal));
        if (HasJournal && string.IsNullOrEmpty(Journal.UpdateId)) Journal.UpdateId = NewUpdateId();
        if (sent == null) return;

        Sent = Normalize(sent);
        if (Sent.PrevTimestamp == DateTime.MinValue) Sent.PrevTimestamp = Save.Timestamp;
        // The program ended between storing the journal as sent and storing the empty one.
        if (HasJournal && Journal.UpdateId == Sent.UpdateId) Journal = EmptyUpdate();
    }

    /// <summary>The base layer. Its timestamp is the zero date while no server save is known.</summary>
    public PlayerSave Save { get; private set; }

    public PlayerSaveUpdate Journal { get; private set; }

    /// <summary>The unanswered update. It is never modified, and is resent as it is until it is answered.</summary>
    public PlayerSaveUpdate? Sent { get; private set; }

    /// <summary>The timestamp of the server's save has been compared. Before that, only a forced upload is sent.</summary>
    public bool CursorChecked { get; private set; }

    /// <summary>The wait after the next upload that fails.</summary>
    public float BackoffSeconds { get; private set; } = 1;

    /// <summary>The last save from the server became the base under the journal, instead of replacing the journal.</summary>
    public bool LastRemoteAdoptedAsBase { get; private set; }

    /// <summary>Whether the server's save is known to hold the key.</summary>
    public bool IsOnServer(string key) => HasSynced && Save.Data.ContainsKey(MapKey(key)) && !IsUnsent(MapKey(key));

    public bool HasJournal => !IsUpdateEmpty(Journal);

    public bool HasSynced => Save.Timestamp != DateTime.MinValue;

    /// <summary>A save without a single value is no answer: taken for one, it would wipe all progress.</summary>
    public static bool HasValues([NotNullWhen(true)] PlayerSave? save) => save?.Data is { Count: > 0 };

    public static bool IsUpdateEmpty(PlayerSaveUpdate? update) => update is null or { Data.Count: 0, DeletedKeys.Count: 0 };

    /// <summary>Maps the game's key for a value to its key in the save.</summary>
    public static string MapKey(string key) => key switch
    {
        CurrentLevelKey => BagLevelKey,
        WinStreakKey => BagWinStreakKey,
        _ => key,
    };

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
        if (Journal.DeletedKeys.Contains(bagKey)) return false;
        if (TryRead(Journal.Data, bagKey, out value)) return true;
        if (Sent != null && Sent.DeletedKeys.Contains(bagKey)) return false;
        return Sent != null && TryRead(Sent.Data, bagKey, out value) || TryRead(Save.Data, bagKey, out value);
    }

    public bool TryLoadFromSave<T>(string key, out T? value) => TryRead(Save.Data, MapKey(key), out value);

    public bool KeyExists(string? key) => TryLoad(key, out object? _);

    public bool IsInSaveOrJournal(string key)
    {
        string bagKey = MapKey(key);
        return Save.Data.ContainsKey(bagKey) || Journal.Data.ContainsKey(bagKey) || Journal.DeletedKeys.Contains(bagKey);
    }

    /// <summary>Appends those that the list lacks.</summary>
    public void GetKeys(List<string> keys)
    {
        string[] bagKeys = [.. Journal.Data.Keys, .. Sent?.Data.Keys.AsEnumerable() ?? [], .. Save.Data.Keys];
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
            if (current == null) result = PlayerSaveMutationResult.ChangedExistingNull;
            else if (current.Equals(value)) return PlayerSaveMutationResult.Unchanged;
        }

        OpenJournal();
        Journal.DeletedKeys.Remove(MapKey(key));
        Journal.Data[MapKey(key)] = value;
        return result;
    }

    public PlayerSaveMutationResult Delete(string? key)
    {
        if (IsInvalidKey(key)) return PlayerSaveMutationResult.InvalidKey;
        string bagKey = MapKey(key);
        bool isHeld = Save.Data.ContainsKey(bagKey) || Journal.Data.ContainsKey(bagKey) || Sent?.Data.ContainsKey(bagKey) == true;
        if (!isHeld || Journal.DeletedKeys.Contains(bagKey)) return PlayerSaveMutationResult.Unchanged;

        OpenJournal();
        Journal.Data.Remove(bagKey);
        Journal.DeletedKeys.Add(bagKey);
        return PlayerSaveMutationResult.Changed;
    }

    /// <summary>Null if there is nothing to send, or sending isn't allowed yet.</summary>
    public PlayerSaveUpdate? BuildFlushRequest(bool force = false)
    {
        if (m_flushInFlight || !CursorChecked && !force || Sent == null && !HasJournal) return null;
        if (Sent == null)
        {
            (Sent, Journal) = (Journal, EmptyUpdate());
            Sent.PrevTimestamp = Save.Timestamp;
        }

        Sent.Version = FormatVersion;
        m_flushInFlight = true;
        return Sent;
    }

    /// <summary>
    /// After <see cref="PlayerSaveFlushResult.Failed"/> the caller ends the try with <see cref="OnFlushFailed"/>.
    /// </summary>
    public PlayerSaveFlushResult OnFlushAnswer(int status, DateTime timestamp, PlayerSave? save)
    {
        LastRemoteAdoptedAsBase = false;
        switch (status)
        {
            case UpdatePlayerSaveResponseDto.Success or UpdatePlayerSaveResponseDto.RemoteSaveIsOlder:
                if (status == UpdatePlayerSaveResponseDto.RemoteSaveIsOlder) SendAllAgain();
                foreach (var (key, value) in Sent?.Data ?? []) Save.Data[key] = value;
                foreach (string key in Sent?.DeletedKeys ?? []) Save.Data.Remove(key);
                Save.Timestamp = timestamp;
                if (status == UpdatePlayerSaveResponseDto.Success && HasValues(save)) Save = save;
                Save.UpdateRequired = false;
                (Sent, m_flushInFlight, BackoffSeconds) = (null, false, 1);
                return PlayerSaveFlushResult.Acknowledged;
            case UpdatePlayerSaveResponseDto.RemoteSaveIsNewer or UpdatePlayerSaveResponseDto.RemoteVersionIsNewer
                when save != null:
                BackoffSeconds = 1;
                return TakeNewer(save, status == UpdatePlayerSaveResponseDto.RemoteVersionIsNewer)
                    ? PlayerSaveFlushResult.Reset
                    : PlayerSaveFlushResult.Acknowledged;
            default:
                return PlayerSaveFlushResult.Failed;
        }
    }

    /// <summary>Returns the seconds until the next retry: 1, 2, 4, then always 8.</summary>
    public float OnFlushFailed()
    {
        float delay = BackoffSeconds;
        (m_flushInFlight, BackoffSeconds) = (false, Math.Min(MaxBackoffSeconds, delay * 2));
        return delay;
    }

    /// <param name="cursor">The timestamp of the server's save; null if it holds none.</param>
    public PlayerSaveConnectResult OnConnected(DateTime? cursor)
    {
        CursorChecked = true;
        if (cursor == null || cursor < Save.Timestamp) SendAllAgain();
        if (Sent != null) return PlayerSaveConnectResult.FlushSent;
        // What was meant for a newer build may have been cut down for the old one, or be required no longer.
        if (cursor != null && (cursor != Save.Timestamp || Save.UpdateRequired)) return PlayerSaveConnectResult.Fetch;
        if (cursor == null) Save.Timestamp = DateTime.MinValue;
        return HasJournal ? PlayerSaveConnectResult.FlushJournal : PlayerSaveConnectResult.Nothing;
    }

    public PlayerSaveRemoteResult OnRemoteSaveReceived(PlayerSave? save, bool preserveJournalOnEmptyBase = false)
    {
        LastRemoteAdoptedAsBase = false;
        if (save == null) return PlayerSaveRemoteResult.Ignore;
        bool isSeeded = preserveJournalOnEmptyBase && !HasSynced && Sent == null && HasJournal
            && LevelOf(ReadAll(Save, Journal)) >= LevelOf(Normalize(save).Data);
        if (isSeeded || (Save.UpdateRequired && save.Timestamp == Save.Timestamp))
        {
            (Save, LastRemoteAdoptedAsBase) = (Normalize(save), true);
            return PlayerSaveRemoteResult.Ignore;
        }

        if (save.Timestamp <= Save.Timestamp) return PlayerSaveRemoteResult.Ignore;
        return TakeNewer(save, isNewerVersion: false) ? PlayerSaveRemoteResult.Reset : PlayerSaveRemoteResult.Ignore;
    }

    /// <summary>A new account, whose save the server doesn't have yet, gets all that the game holds.</summary>
    public void MoveToNewAccount()
    {
        var held = ReadAll(Save, Sent, Journal);
        ClearLocalCaches();
        Save.Data = held;
    }

    /// <summary>Goes on with layers that were kept, on top of the server's save if nobody has played with that meanwhile.</summary>
    public void TakeUp(PlayerSave save, PlayerSaveUpdate? journal, PlayerSaveUpdate? sent)
    {
        var remote = Save;
        (Save, Journal, Sent) = (Normalize(save), Normalize(journal), sent == null ? null : Normalize(sent));

        // An account keeps its id. The journal may hold that of the account that was played next: a login changes before the save does.
        if (remote.Data.ContainsKey(PlayerSaveService.TalvenIdKey)) Journal.Data.Remove(PlayerSaveService.TalvenIdKey);
        OnRemoteSaveReceived(remote);
    }

    /// <summary>Starts over on another account's save.</summary>
    public void AdoptForSwitch(PlayerSave? save)
    {
        ClearLocalCaches();
        (Save, BackoffSeconds) = (Normalize(save), 1);
    }

    public void ClearLocalCaches()
    {
        StartOver(null);
        CursorChecked = LastRemoteAdoptedAsBase = false;
    }

    public void ClearPendingUpdates() => (Journal, Sent, m_flushInFlight) = (EmptyUpdate(), null, false);

    /// <summary>Another game has become the base, of which the server may have nothing yet.</summary>
    public void DropChangesOfOldGame()
    {
        ClearPendingUpdates();
        if (!HasSynced) SendAllAgain();
    }

    static string NewUpdateId() => Guid.NewGuid().ToString("N");

    static PlayerSaveUpdate EmptyUpdate() => new() { Version = FormatVersion };

    /// <summary>Fills in members that the deserializer may have left null.</summary>
    static PlayerSave Normalize(PlayerSave? save)
    {
        save ??= new PlayerSave { Version = FormatVersion };
        save.Data ??= [];
        return save;
    }

    static PlayerSaveUpdate Normalize(PlayerSaveUpdate? update)
    {
        update ??= EmptyUpdate();
        update.Data ??= [];
        update.DeletedKeys ??= [];
        return update;
    }

    void StartOver(PlayerSave? save)
    {
        Save = Normalize(save);
        ClearPendingUpdates();
    }

    /// <summary>What the game reads from these layers, the newest of which comes last.</summary>
    static Dictionary<string, object?> ReadAll(PlayerSave save, params ReadOnlySpan<PlayerSaveUpdate?> updates)
    {
        var values = new Dictionary<string, object?>(save.Data);
        foreach (var update in updates)
        {
            foreach (string key in update?.DeletedKeys ?? []) values.Remove(key);
            foreach (var (key, value) in update?.Data ?? []) values[key] = value;
        }

        return values;
    }

    /// <summary>The keys whose values differ.</summary>
    static IEnumerable<string> Compare(Dictionary<string, object?> one, Dictionary<string, object?> other) =>
        one.Keys.Union(other.Keys).Where(key => TextOf(one, key) != TextOf(other, key));

    /// <summary>The server sends a number where the game has stored its text.</summary>
    static string? TextOf(Dictionary<string, object?> values, string key) =>
        values.GetValueOrDefault(key) is { } value ? SavedValues.ToText(value) : null;

    /// <summary>Only a win raises it.</summary>
    static int LevelOf(Dictionary<string, object?> values) =>
        values.GetValueOrDefault(BagLevelKey) is { } value && SavedValues.TryConvert(value, out int level) ? level : 1;

    /// <summary>
    /// Makes a newer save of the server the base. Either its game counts or the one on this device, each as a whole: coins, events
    /// and purchases belong together.
    /// </summary>
    /// <returns>False if this device's game counts. What the server's lacks of it is in the journal then.</returns>
    bool TakeNewer(PlayerSave save, bool isNewerVersion)
    {
        var held = ReadAll(Save, Sent, Journal);
        bool keepsHeld = !HasValues(save) || !save.UpdateRequired && !isNewerVersion && CountsMore(held, save.Data);
        StartOver(save);
        LastRemoteAdoptedAsBase = keepsHeld;
        if (!keepsHeld) return true;
        foreach (string key in Compare(held, Save.Data))
        {
            OpenJournal();
            if (held.TryGetValue(key, out object? value)) Journal.Data[key] = value;
            else Journal.DeletedKeys.Add(key);
        }

        return false;
    }

    /// <summary>
    /// The game that is further counts, since it holds all that was won in the other. At the same level the server's does, unless it
    /// has nothing new.
    /// </summary>
    bool CountsMore(Dictionary<string, object?> held, Dictionary<string, object?> theirs)
    {
        var agreed = ReadAll(Save);
        if (HasValues(Save))
        {
            int level = LevelOf(held), theirLevel = LevelOf(theirs);
            if (level > theirLevel) return true;
            // A level that was set back here isn't a win there.
            if (theirLevel > Math.Max(level, LevelOf(agreed))) return false;
        }

        // The server may have taken the unanswered update already.
        return !Compare(agreed, theirs).Any() || Sent != null && !Compare(ReadAll(Save, Sent), theirs).Any();
    }

    /// <summary>
    /// For a server that has lost the save or was set back to an older one: whatever neither the sent update nor the journal
    /// brings it enters the journal.
    /// </summary>
    void SendAllAgain()
    {
        foreach (var (key, value) in Save.Data)
        {
            if (IsUnsent(key)) continue;
            OpenJournal();
            Journal.Data[key] = value;
        }
    }

    bool IsUnsent(string bagKey) => Touches(Journal, bagKey) || Sent != null && Touches(Sent, bagKey);

    static bool Touches(PlayerSaveUpdate update, string key) => update.Data.ContainsKey(key) || update.DeletedKeys.Contains(key);

    void OpenJournal()
    {
        if (!HasJournal) Journal.UpdateId = NewUpdateId();
    }

    bool TryRead<T>(Dictionary<string, object?> layer, string bagKey, out T? value)
    {
        value = default;
        if (!layer.TryGetValue(bagKey, out object? stored)) return false;
        if (stored == null || SavedValues.TryConvert(stored, out value)) return true;
        m_conversionFailed?.Invoke(UnmapKey(bagKey), typeof(T), stored);
        return false;
    }
}

/// <summary>What to do once the timestamp of the server's save is known.</summary>
public enum PlayerSaveConnectResult
{
    Nothing = 0,
    FlushJournal = 1,
    FlushSent = 2,
    Fetch = 3,
}

/// <summary>What the server's answer to an upload means.</summary>
public enum PlayerSaveFlushResult
{
    Acknowledged = 0,

    /// <summary>The server's save is newer and has taken the place of the device's.</summary>
    Reset = 1,

    Failed = 2,
}

/// <summary>What a write or a deletion has done to the journal.</summary>
public enum PlayerSaveMutationResult
{
    Unchanged = 0,
    Changed = 1,
    InvalidKey = 2,
    NullValue = 3,
    ChangedExistingNull = 4,
}

/// <summary>Whether the game has to read its state anew after a save has come from the server.</summary>
public enum PlayerSaveRemoteResult
{
    Ignore = 0,
    Reset = 1,
}
