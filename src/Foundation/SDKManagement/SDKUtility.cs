using System.Security.Cryptography;
using System.Text;

namespace Foundation;

/// <summary>A login is tied to one request by a nonce: the service gets its hash, and the server the text itself.</summary>
public static class SDKUtility
{
    const string NonceAlphabet = "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._";

    public static string GenerateRawNonce(int length) => RandomNumberGenerator.GetString(NonceAlphabet, length);

    /// <summary>Lower-case hexadecimal.</summary>
    public static string Sha256(string input) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(input)));
}
