namespace Engine.Device;

/// <summary>The kind of way to the network; a desktop has either none or a local one.</summary>
public enum Reachability
{
    None = 0,
    Carrier = 1,
    Local = 2,
}
