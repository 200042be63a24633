namespace DorvoBrumo.Social;

/// <summary>Ends a sign-in or sign-out, with a reason for analytics and the key of a text for the player.</summary>
public sealed class LoginFailedException(string reason, string? messageKey, string? detail = null, Exception? inner = null)
    : Exception(detail == null ? reason : $"{reason} ({detail})", inner)
{
    public string Reason => reason;

    public string? MessageKey => messageKey;

    public string? Detail => detail;
}
