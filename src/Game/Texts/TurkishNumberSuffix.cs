namespace Core.Texts;

/// <summary>Turkish suffixes for numbers, which follow the vowel harmony of the number's last word.</summary>
public static class TurkishNumberSuffix
{
    static readonly string[] s_ones = ["'a", "'e", "'ye", "'e", "'e", "'e", "'ya", "'ye", "'e", "'a"];
    static readonly string[] s_tens = ["'e", "'a", "'ye", "'a", "'a", "'ye", "'a", "'e", "'e", "'a"];

    /// <summary>"To" a number: 6'ya, 20'ye.</summary>
    public static string Dative(long number)
    {
        int last = (int)Math.Abs(number % 1000);
        if (last % 10 != 0) return s_ones[last % 10];
        if (last % 100 != 0) return s_tens[last / 10 % 10];
        bool endsInHundredsOrThousands = last != 0 || number % 1_000_000 != 0;
        return endsInHundredsOrThousands ? "'e" : "'a";
    }
}
