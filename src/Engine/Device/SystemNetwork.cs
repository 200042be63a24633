using System.Net.NetworkInformation;

namespace Engine.Device;

/// <summary>Asks the system once, then listens for changes; both in the background, as the first answer may take long.</summary>
public sealed class SystemNetwork : INetwork
{
    volatile bool m_isAvailable = true;

    public SystemNetwork() => Task.Run(() =>
    {
        NetworkChange.NetworkAvailabilityChanged += (_, e) => m_isAvailable = e.IsAvailable;
        m_isAvailable = NetworkInterface.GetIsNetworkAvailable();
    });

    public Reachability Reachability => m_isAvailable ? Reachability.Local : Reachability.None;
}
