namespace Foundation;

/// <summary>The keychain where there is one; elsewhere every call answers that it isn't implemented.</summary>
public static class TalvenKeychain
{
    public const int Success = 0;
    public const int NotImplemented = -4;
    public const int ItemNotFound = -25300;

    public static bool IsSupported => NativePlugins.Keychain != null;

    public static string? Get(string service, string account, out int status)
    {
        if (NativePlugins.Keychain is { } keychain) return keychain.Get(service, account, out status);
        status = NotImplemented;
        return null;
    }

    public static int SetWithStatus(
        string service, string account, string value, KeychainAccessibility accessibility, bool synchronizable) =>
        NativePlugins.Keychain?.Set(service, account, value, accessibility, synchronizable) ?? NotImplemented;
}
