using System.Net.NetworkInformation;

namespace Engine.Device;

/// <summary>Asks the system once and then listens for changes.</summary>
public sealed class SystemNetwork : INetwork
{
    volatile bool m_isAvailable = NetworkInterface.GetIsNetworkAvailable();

    public SystemNetwork() => NetworkChange.NetworkAvailabilityChanged += (_, e) => m_isAvailable = e.IsAvailable;

    public Reachability Reachability => m_isAvailable ? Reachability.Local : Reachability.None;
}
