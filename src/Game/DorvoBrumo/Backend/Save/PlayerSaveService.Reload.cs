/*
 * Makes the device match the cloud save. ResetToRemoteSave drops the pending changes, mirrors the
 * synced keys to disk and only then has services, scene components, variables and countdowns
 * reload, so that they read the new values. Keys and listeners are guarded one by one, so that a
 * failing one doesn't hold up the rest.
 */
namespace DorvoBrumo.Backend.Save;

/// <summary>The reset itself: the disk becomes a copy of the cloud save, and all services reload it.</summary>
public sealed partial class PlayerSaveService
{
    const string TalvenIdKey = "talven_id";

    static int LevelOnDisk => Config.Get(PlayerSaveEngine.CurrentLevelKey, 1, ConfigFlags.Default);

    /// <summary>Resets at once, whatever is on the screen. Changes that the server hasn't accepted are dropped.</summary>
    public void ResetToRemoteSave()
    {
        // Read before Mirror overwrites it. It also stands in for the new level if the save has
        // none.
        int fromLevel = LevelOnDisk;
        m_engine.ClearPendingUpdates();
        PersistJournal();
        PersistSent();
        int toLevel = Load(PlayerSaveEngine.CurrentLevelKey, fromLevel);

        using (GlobalSave.BeginStep())
        {
            foreach (string key in ListSyncedKeys()) Guard($"Failed to mirror player-save key {key} to disk.", () => Mirror(key));
        }

        // A missing id would need a write, which is refused while IsResetting is on;
        // ResetOnceAsync handles that case afterwards.
        if (KeyExists(TalvenIdKey)) ReloadTalvenId();
        EventManager.SendEvent(new BeforeResetToRemoteSaveEvent());
        ReloadAllListeners();
        EventManager.SendEvent(new ResetToRemoteSaveEvent());
        EventManager.SendEvent(new AfterResetToRemoteSaveEvent());
        GlobalSave.SaveToDisk();
        TalvenAnalytics.SendEvent(new CloudSaveRestoredAnalyticsEvent(fromLevel, toLevel, m_resetReason));
    }

    void Mirror(string key)
    {
        // A key that the save lacks, or holds as null, falls back to the default of the variable
        // of that name. Without such a default it is deleted, so no old progress stays behind.
        object? value = m_engine.Save.Data.GetValueOrDefault(PlayerSaveEngine.MapKey(key))
            ?? Variables.Where(each => each.ConfigName == key).Select(each => each.GetDefaultValueAsObject()).FirstOrDefault();
        if (value != null) Config.Set(key, SavedValues.ToText(value));
        else Config.Delete(key);
    }

    void ReloadAllListeners()
    {
        foreach (var service in Services) Reload(service, service.TypeName);
        // Inactive components count too, or a hidden screen would show the old progress once it is
        // opened.
        foreach (var component in Scenes.FindComponents<IPlayerSaveReloadable>(includeInactive: true))
            Reload(component, component.GetType().Name);
        if (Variable.IsInitialized) Variable.ReloadVariableValues();
        CountdownService.Instance.Reload();

        void Reload(object anybody, string name)
        {
            if (anybody is IPlayerSaveReloadable reloadable)
                Guard($"Failed to reload {name} after player-save reset.", reloadable.OnPlayerSaveReset);
        }
    }

    void ReloadTalvenId() =>
        Guard("Failed to reload the Talven ID after the player-save reset.", AnalyticsManager.Instance.ReloadTalvenId);

    /// <summary>A synced variable that the server's save lacks is sent with its default.</summary>
    void RewriteSyncedVariables()
    {
        // Runs after IsResetting has gone off, as Save would refuse these writes before; the
        // caller then starts the upload.
        foreach (var variable in Variables)
        {
            if (variable.IsSynced && !KeyExists(variable.ConfigName)) variable.SetToConfig(reloadFirst: true);
        }
    }
}
