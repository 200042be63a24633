using System.Text;

namespace Foundation;

public static partial class StringBuilderExtensions
{
    /// <param name="count">How many characters to search; all to the end if negative.</param>
    /// <returns>-1 if the word doesn't stand wholly within them.</returns>
    public static int IndexOf(this StringBuilder sb, string word, int start = 0, int count = -1)
    {
        CheckArguments(sb, word);
        if (word.Length == 0) return 0;
        if ((uint)start >= (uint)sb.Length) throw new ArgumentOutOfRangeException(nameof(start), "start is out of range");

        if (count < 0) count = sb.Length - start;
        if (count > sb.Length - start) return -1;
        for (int last = start + count - word.Length; start <= last; start++)
        {
            if (Matches(sb, start, word)) return start;
        }
        return -1;
    }

    /// <summary>Whether the word stands at that place.</summary>
    public static bool Matches(this StringBuilder sb, int start, string word)
    {
        CheckArguments(sb, word);
        if (word.Length > sb.Length - start) return word.Length == 0;
        for (int i = 0; i < word.Length; i++)
        {
            if (sb[start + i] != word[i]) return false;
        }
        return true;
    }

    static void CheckArguments(StringBuilder sb, string word)
    {
        if (sb == null) throw new ArgumentNullException(nameof(sb), "sb cannot be null");
        if (word == null) throw new ArgumentNullException(nameof(word), "word cannot be null");
    }
}
