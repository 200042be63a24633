namespace Engine.Device;

/// <summary>Keeps tokens and keys apart from the player's other files. Nothing here throws: a failure reads as missing.</summary>
public interface ISecureStore
{
    string? Get(string key);

    bool Set(string key, string value);

    bool Delete(string key);
}
