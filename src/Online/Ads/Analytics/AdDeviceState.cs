/*
 * Keeps one static snapshot of network and battery that AppendTo copies into events. AppendTo
 * doesn't refresh it, so an event carries the values of the last Refresh, or the initial ones if
 * there was none.
 */
using Engine.Device;

namespace DorvoBrumo.Ads;

/// <summary>The network and battery as they were at the last refresh; both can explain a failed ad.</summary>
public static class AdDeviceState
{
    static string s_netReach = "unknown";
    static int s_batteryPct = -1;
    static string s_batteryStatus = "Unknown";

    public static void Refresh()
    {
        s_netReach = Platform.Network.Reachability switch
        {
            Reachability.None => "none",
            Reachability.Carrier => "cellular",
            Reachability.Local => "wifi",
            _ => "unknown",
        };
        var facts = Platform.Facts;
        // A negative level means unknown and stays -1 rather than being scaled; 0.456 becomes 46.
        s_batteryPct = facts.BatteryLevel < 0 ? -1 : (int)MathF.Round(facts.BatteryLevel * 100);
        s_batteryStatus = facts.BatteryStatus;
    }

    public static void AppendTo(AnalyticsEvent evt)
    {
        evt.AddParameter(new("net_reach", s_netReach));
        evt.AddParameter(new("battery_pct", s_batteryPct));
        evt.AddParameter(new("battery_status", s_batteryStatus));
        evt.AddParameter(new("low_power", false));
    }
}
