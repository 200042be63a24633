using Engine.Device;

namespace Driver;

/// <summary>Stands in for what would differ from machine to machine, or would open other programs.</summary>
sealed class FixedDevice : INetwork, IBrowser, IShare
{
    public Reachability Reachability => Reachability.Local;

    /// <summary>The URLs, texts and files that the game passed to the system.</summary>
    public List<string> Opened { get; } = [];

    public void Install() => (Platform.Network, Platform.Browser, Platform.Share) = (this, this, this);

    public bool Open(string address)
    {
        Opened.Add(address);
        return true;
    }

    public void ShareText(string text) => Opened.Add(text);

    public void ShareFile(string path) => Opened.Add(Path.GetFileName(path));
}
