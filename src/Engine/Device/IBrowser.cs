namespace Engine.Device;

/// <summary>Opens web pages and mail links outside the game.</summary>
public interface IBrowser
{
    /// <summary>False if the address is not one of a page or a mail, or the system refused.</summary>
    bool Open(string address);
}
