using Engine.Device;

namespace Foundation;

/// <summary>
/// The player's analytics id. It is part of the cloud save, and a plugin keeps a copy in case the save is lost.
/// </summary>
public sealed partial class AnalyticsManager
{
    const string TalvenIdKey = "talven_id";

    /// <summary>The id that the last change of account brought, for a restored save without one.</summary>
    string? m_talvenIdAdoptedAtLogin;

    public string TalvenId => Config.Get(TalvenIdKey, "");

    public static string? CurrentTalvenIdOrNull() => CommonAnalyticsValues.HasTalvenId ? CommonAnalyticsValues.TalvenId : null;

    /// <summary>After a restored save has taken the place of the local one.</summary>
    public void ReloadTalvenId()
    {
        string? oldId = CurrentTalvenIdOrNull();
        string? adoptedId = m_talvenIdAdoptedAtLogin;
        m_talvenIdAdoptedAtLogin = null;
        if (string.IsNullOrWhiteSpace(TalvenId))
        {
            string id = adoptedId ?? NewTalvenId();
            Log.Message("[AnalyticsManager] " + (adoptedId == null
                ? "Reloaded Talven ID found no value in the restored save. Generated a fresh Talven ID: " + id
                : "Reloaded Talven ID found no value in the restored save. Keeping the Talven ID adopted at the login: " + id));
            Config.Set(TalvenIdKey, id, ConfigFlags.Synced);
        }

        ChangeTalvenId(oldId, "Reloaded Talven ID: ");
    }

    /// <summary>Called when the player switches accounts. A blank id stands for an account that never had one.</summary>
    public void AdoptTalvenIdForSwitch(string? talvenId)
    {
        string? oldId = CurrentTalvenIdOrNull();
        bool isNew = string.IsNullOrWhiteSpace(talvenId);
        string id = isNew ? NewTalvenId() : talvenId!.Trim();
        Config.Set(TalvenIdKey, id, ConfigFlags.Synced);
        m_talvenIdAdoptedAtLogin = id;
        ChangeTalvenId(oldId, isNew
            ? "The switch target has no Talven ID. Generated a fresh Talven ID: "
            : "Adopted the switch target's Talven ID: ");
    }

    static string NewTalvenId() => "TA" + Guid.NewGuid();

    void ChangeTalvenId(string? oldId, string reason)
    {
        InitTalvenId();
        string id = CommonAnalyticsValues.TalvenId;
        Log.Message($"[AnalyticsManager] {reason}\"{oldId}\" -> \"{id}\"");
        TalvenIdReloaded?.Invoke(id);
        if (id != oldId) TalvenAnalyticsDefaultEvents.OnAnalyticsSessionReset();
    }

    void InitTalvenId()
    {
        string id = TalvenId;
        if (string.IsNullOrWhiteSpace(id)) id = ReadNativeTalvenId() ?? NewTalvenId();
        CommonAnalyticsValues.ResetTalvenId();
        CommonAnalyticsValues.TalvenId = id;
        Log.Message("[AnalyticsManager] Talven ID: " + id);
        Config.Set(TalvenIdKey, id, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
        KeepNativeTalvenId(id);
        Preferences.SetInt("ta_id_v1", 1);
    }

    /// <summary>A failing plugin only loses the backup of the id; events are still sent.</summary>
    static string? ReadNativeTalvenId()
    {
        try
        {
            return NativePlugins.Analytics.GetTalvenId() is { } id && LooksLikeAnId(id) ? id : null;
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("AnalyticsManager: Failed to read the kept Talven ID", exception));
            return null;
        }
    }

    /// <summary>Loose enough for the ids of other accounts and older versions, but not for a damaged file.</summary>
    static bool LooksLikeAnId(string id) =>
        id.Length is > 2 and <= 64 && id.StartsWith("TA", StringComparison.Ordinal)
        && id.All(static c => char.IsAsciiLetterOrDigit(c) || c is '-' or '_');

    static void KeepNativeTalvenId(string id)
    {
        try { NativePlugins.Analytics.SetTalvenId(id); }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("AnalyticsManager: Failed to keep the Talven ID", exception));
        }
    }
}
