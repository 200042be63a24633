using System.Net.NetworkInformation;

namespace Engine.Device;

/// <summary>
/// Network reachability: queries the system once, then listens for changes. Both run in the background, since the first query can
/// be slow.
/// </summary>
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
