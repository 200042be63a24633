/*
 * Lets an upload or a reset be started by hand, exports the bag as JSON and wipes it. Both wipes
 * go through ClearLayers and differ in whether the owner and the reset marker are dropped as well.
 */
using System.Text.Json;
using ZarederIdeve.Contracts.Communication;

namespace DorvoBrumo.Backend.Save;

/// <summary>For the options panel, and for wiping the device.</summary>
public sealed partial class PlayerSaveService
{
    /// <summary>
    /// Makes IsRefused turn away Save and Delete. Uploads are stopped by EnableReadOnlyMode, which
    /// Close sets along with it and MayFlush checks.
    /// </summary>
    bool m_isClosed;

    public void DebugFlushNow() => Fire(FlushAsync(force: true));

    public void DebugResetToRemote() => Fire(ResetToRemoteWithLoadingAsync());

    /// <summary>The owner and a pending reset stay.</summary>
    public void DebugClearLocalCaches()
    {
        if (IsFlushInFlight) Log.Warning("[PlayerSaveService] Cannot clear player-save caches while a flush is in flight.");
        else ClearLayers();
    }

    public void ClearLocalCaches()
    {
        ClearLayers();
        ClearSwitchResetPending();
        StorePreference(OwnerUidKey, null);
    }

    /// <summary>For a wipe: forgets everything, and takes and sends nothing until the program ends.</summary>
    public void Close()
    {
        ClearLocalCaches();
        m_isClosed = EnableReadOnlyMode = true;
    }

    public string DebugExportJson() => JsonSerializer.Serialize(
        new
        {
            exported_at_utc = Iso(BackendClock.UtcNow),
            bag_timestamp = Iso(LocalSaveTimestamp),
            bag = m_engine.Save.Data,
            journal_set = m_engine.Journal.Data,
            journal_unset = m_engine.Journal.DeletedKeys,
            sent_set = m_engine.Sent?.Data ?? [],
            reset_marker_armed = IsSwitchResetPending,
            owner_uid = OwnerUid,
        },
        new JsonSerializerOptions { WriteIndented = true, Converters = { new OpenValueJsonConverter() } });

    void ClearLayers()
    {
        // Memory is emptied before PersistAll, which would otherwise write the old progress back.
        // The countdown is stopped too, since no change is left to upload.
        m_engine.ClearLocalCaches();
        PersistAll();
        m_flushTimer = NoFlush;
    }
}
