namespace Foundation;

/// <summary>
/// A phone's secure storage for small secrets, which outlives the app. Both calls answer with the system's own status; 0 is
/// success.
/// </summary>
public interface IKeychain
{
    string? Get(string service, string account, out int status);

    int Set(string service, string account, string value, KeychainAccessibility accessibility, bool synchronizable);
}
