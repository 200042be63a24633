/*
 * Adds device, system and install details to the fixed parameters; the base constructor makes this
 * call, so they are in place before a derived constructor adds its own.
 */
namespace Foundation;

/// <summary>An event that also carries device information; used for those that begin a session.</summary>
public abstract class RichAnalyticsEvent : AnalyticsEvent
{
    protected override void InitializeFixedParameters()
    {
        base.InitializeFixedParameters();
        // Holds a deferred text that is resolved only when the JSON is written, so a permission
        // answered after the event's creation can still be reported.
        AddParameter(new("att_permission", CommonAnalyticsValues.Deferred("app_tracking_permission")));
        AddParameter(new("installer", CommonAnalyticsValues.Installer));
        AddParameter(new("install_mode", CommonAnalyticsValues.InstallMode));
        AddParameter(new("install_source", CommonAnalyticsValues.InstallSource));
        AddParameter(new("os_version", CommonAnalyticsValues.OSVersion));
        AddParameter(new("device_type", CommonAnalyticsValues.DeviceType));
        AddParameter(new("device_model", CommonAnalyticsValues.DeviceModel));
        AddParameter(new("culture", CommonAnalyticsValues.CultureName));
        AddParameter(new("sys_lang", CommonAnalyticsValues.SystemLanguage));
    }
}
