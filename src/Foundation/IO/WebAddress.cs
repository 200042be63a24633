namespace Foundation;

public static class WebAddress
{
    /// <summary>Nobody can read or change what passes: it is encrypted, or stays on this machine.</summary>
    public static bool IsSafe(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri)
        && (uri.Scheme == Uri.UriSchemeHttps || uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback);
}
