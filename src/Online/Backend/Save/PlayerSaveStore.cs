using Engine.Device;

namespace DorvoBrumo.Backend.Save;

/// <summary>The cloud save and its copy on the disk. That lies in the game's own save, and is saved with all that has changed.</summary>
sealed class PlayerSaveStore
{
    /// <summary>The account that the layers in use belong to.</summary>
    public const string OwnerNote = "player_save_owner_uid";

    /// <summary>The layers hold another state than the game, until a reset.</summary>
    public const string ResetPendingNote = "player_save_switch_reset_pending";

    /// <summary>The progress from before the cloud save has been taken into it.</summary>
    public const string SeedNote = "player_save_seed_v1";

    /// <summary>That progress is in the journal, and the server hasn't taken it yet.</summary>
    public const string SeedPendingNote = "player_save_seed_pending";

    const string SaveLayer = "save", JournalLayer = "journal", SentLayer = "sent";

    readonly StoredLayer m_save = new(SaveLayer);
    readonly StoredLayer m_journal = new(JournalLayer);
    readonly StoredLayer m_sent = new(SentLayer);

    /// <param name="conversionFailed">As for <see cref="PlayerSaveEngine"/>.</param>
    public PlayerSaveStore(Action<string, Type, object> conversionFailed) =>
        Engine = new(m_save.ReadSave(), m_journal.ReadUpdate(), m_sent.ReadUpdate(), conversionFailed);

    public PlayerSaveEngine Engine { get; }

    public static string? ReadNote(string name) => GlobalSave.ReadString(GlobalSave.PrivatePrefix + name);

    /// <param name="name">What there is to know of the layers, and has to be stored with them.</param>
    /// <param name="text">Null for nothing.</param>
    public static void WriteNote(string name, string? text)
    {
        if (text == null) GlobalSave.DeleteKey(GlobalSave.PrivatePrefix + name);
        else GlobalSave.WriteString(GlobalSave.PrivatePrefix + name, text);
        GlobalSave.SaveToDisk();
    }

    /// <summary>Stores what has just changed in the journal.</summary>
    /// <param name="key">The game's key.</param>
    public void PersistChange(string key) => m_journal.WriteChange(Engine.Journal, PlayerSaveEngine.MapKey(key));

    public void PersistAll()
    {
        m_save.Write(Engine.Save);
        m_journal.Write(Engine.Journal);
        m_sent.Write(Engine.Sent);
        GlobalSave.SaveToDisk();
    }

    /// <summary>Keeps the layers until their owner plays again.</summary>
    public void SetAside(string owner)
    {
        new StoredLayer(SaveLayer, owner).Write(Engine.Save);
        new StoredLayer(JournalLayer, owner).Write(Engine.Journal);
        new StoredLayer(SentLayer, owner).Write(Engine.Sent);
    }

    /// <summary>Goes on with what was set aside for the owner, if anything was. It is kept until <see cref="DropAside"/>.</summary>
    public void TakeUp(string owner)
    {
        if (new StoredLayer(SaveLayer, owner).ReadSave() is not { } save) return;
        Engine.TakeUp(save, new StoredLayer(JournalLayer, owner).ReadUpdate(), new StoredLayer(SentLayer, owner).ReadUpdate());
        PersistAll();
    }

    /// <summary>For when the game has read what was set aside for the owner.</summary>
    public void DropAside(string owner)
    {
        foreach (string layer in (string[])[SaveLayer, JournalLayer, SentLayer]) new StoredLayer(layer, owner).Clear();
    }

    /// <summary>Also what was set aside.</summary>
    public void Clear()
    {
        var keys = new List<string>();
        GlobalSave.GetKeys(keys);
        foreach (string key in keys.Where(static key => key.StartsWith(StoredLayer.Prefix, StringComparison.Ordinal)))
            GlobalSave.DeleteKey(key);
    }
}
