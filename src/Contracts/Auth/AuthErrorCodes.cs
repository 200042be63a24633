/*
 * Fixes the texts that an AuthErrorResponse carries as its error. They are constants, so
 * assemblies that use them compile the values in, and a changed value reaches such an assembly
 * only when it is rebuilt.
 */
namespace ZarederIdeve.Contracts.Auth;

/// <summary>Why the server refuses a session.</summary>
public static class AuthErrorCodes
{
    public const string TokenExpired = "TokenExpired";
    public const string TokenInvalid = "TokenInvalid";
    public const string TokenRevoked = "TokenRevoked";
    public const string RefreshTokenInvalid = "RefreshTokenInvalid";
    public const string DeviceKeyInvalid = "DeviceKeyInvalid";
    public const string NoAccount = "NoAccount";
    public const string FirebaseTokenInvalid = "FirebaseTokenInvalid";
    public const string InvalidRequest = "InvalidRequest";
    public const string TalvenAuthDisabled = "TalvenAuthDisabled";
    public const string Unavailable = "Unavailable";
}
