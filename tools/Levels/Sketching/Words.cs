using System.Globalization;

namespace Levels;

/// <summary>Options such as "deep 2 slide 3 1.5 mirror": words, each followed by its numbers.</summary>
sealed class Words
{
    readonly Dictionary<string, List<float>> m_numbers = [];

    /// <param name="known">The allowed words; any other is an error.</param>
    public Words(string text, params string[] known)
    {
        List<float>? numbers = null;
        foreach (string word in Split(text))
        {
            if (known.Contains(word)) m_numbers[word] = numbers = [];
            else if (numbers != null && !char.IsLetter(word[0])) numbers.Add(Parse(word));
            else throw new SketchException($"\"{word}\" is none of {string.Join(", ", known)}.");
        }
    }

    public static string[] Split(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    public static float Parse(string number) => float.Parse(number, CultureInfo.InvariantCulture);

    public bool Has(string word) => m_numbers.ContainsKey(word);

    /// <param name="index">The index among the word's numbers.</param>
    public float Number(string word, float otherwise = 0, int index = 0) =>
        m_numbers.TryGetValue(word, out var numbers) && index < numbers.Count ? numbers[index] : otherwise;
}
