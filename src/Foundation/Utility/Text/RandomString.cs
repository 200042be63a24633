namespace Foundation;

/// <summary>Random names and ids from characters that are hard to mistake for each other. Not for secrets.</summary>
public static class RandomString
{
    public const string Alpha = "abcdefghijkmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    public const string AlphaNumeric = Alpha + "123456789";
    public const string LowerCaseAlphaNumeric = "abcdefghijkmnopqrstuvwxyz123456789";
    public const string UpperCaseAlphaNumeric = UpperCaseLetters + "123456789";
    public const string LowerCaseLetters = "abcdefghijkmlnopqrstuvwxyz";
    public const string UpperCaseLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    public const string Digits = "0123456789";

    /// <summary>Not seeded with the time: two players who start within a second would get the same ids.</summary>
    public static readonly Random Rand = new();

    public static string GenerateFromCharset(int length, string charset)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(length);
        return length == 0 ? "" : string.Create(length, charset, static (text, charset) => Rand.GetItems(charset, text));
    }

    public static string GenerateAlphaNumeric(int length) => GenerateFromCharset(length, AlphaNumeric);

    public static string GenerateUpperCaseAlphaNumeric(int length) => GenerateFromCharset(length, UpperCaseAlphaNumeric);
}
