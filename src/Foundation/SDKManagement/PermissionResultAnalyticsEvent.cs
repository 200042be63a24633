/*
 * Reports how the player answered one permission prompt. The constructor stores the permission's
 * name and both flags as event parameters, so a new instance already holds its whole answer.
 */
namespace Foundation;

/// <summary>The player has answered a permission prompt of the system.</summary>
public sealed class PermissionResultAnalyticsEvent : AnalyticsEvent
{
    public PermissionResultAnalyticsEvent(string permissionName, bool granted, bool dontAskAgain)
    {
        AddParameter(new("permission_name", permissionName));
        AddParameter(new("granted", granted));
        AddParameter(new("dont_ask_again", dontAskAgain));
    }

    public override string event_name => "permission_result";

    public override bool HighPriority => true;
}
