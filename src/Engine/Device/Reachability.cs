namespace Engine.Device;

/// <summary>The kind of network connection; a desktop has either none or a local one.</summary>
public enum Reachability
{
    None = 0,
    Carrier = 1,
    Local = 2,
}
