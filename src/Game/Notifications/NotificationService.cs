using Core.Texts;
using Engine.Device;

namespace Core.Notifications;

/// <summary>Asks for permission to send notifications, at levels at which players are glad to hear more of the game.</summary>
public sealed class NotificationService : Service<NotificationService>
{
    const string Permission = "android.permission.POST_NOTIFICATIONS";
    const string RequestPermissionLevelsKey = "notification_permission_show_levels";
    const string RequestedKey = "notif_perm_requested";

    [Authored] int[] m_requestPermissionLevels = [8, 101, 251, 401, 801, 1501, 2501, 5501, 9001];

    /// <summary>The text that <see cref="m_permissionLevelsRemote"/> was parsed from.</summary>
    string m_permissionLevelsRaw = "";
    int[]? m_permissionLevelsRemote;

    /// <summary>A remote list takes the place of the authored one.</summary>
    public int[] RequestPermissionLevels
    {
        get
        {
            string raw = Config.Get(RequestPermissionLevelsKey, "");
            if (raw != m_permissionLevelsRaw)
            {
                m_permissionLevelsRaw = raw;
                m_permissionLevelsRemote = LevelList.Parse(raw);
                if (m_permissionLevelsRemote == null && raw != "")
                    Log.Warning($"[NotificationService] {RequestPermissionLevelsKey} '{raw}' is not a level list — using the "
                        + "built-in levels.");
            }

            return m_permissionLevelsRemote ?? m_requestPermissionLevels;
        }
    }

    public bool HasRequestedPermission => Preferences.GetInt(RequestedKey) == 1;

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        if (HasRequestedPermission && Platform.Notifications.IsPermitted) ArmFcm();
    }

    public void OnLevelCompleted(int completedLevel)
    {
        if (completedLevel > 0 && RequestPermissionLevels.Contains(completedLevel)) RequestPermission();
    }

    /// <summary>Called at every listed level: the system decides whether the player is asked again.</summary>
    public void RequestPermission()
    {
        Preferences.SetInt(RequestedKey, 1);
        Preferences.Save();
        if (Platform.Notifications.IsPermitted) ArmFcm();
        else Platform.Notifications.RequestPermission(OnAnswered);
    }

    public void DebugForceRequestPermission()
    {
        Preferences.Delete(RequestedKey);
        RequestPermission();
    }

    /// <summary>Enables push messages, which need the permission.</summary>
    public static void ArmFcm() => SDKManager.Instance.Firebase.Messaging.RequestPermission();

    static void OnAnswered(PermissionAnswer answer)
    {
        bool isGranted = answer == PermissionAnswer.Granted;
        TalvenAnalytics.SendEvent(
            new PermissionResultAnalyticsEvent(Permission, isGranted, answer == PermissionAnswer.DeniedForGood));
        if (isGranted) ArmFcm();
    }
}
