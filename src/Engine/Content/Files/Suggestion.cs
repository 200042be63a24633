namespace Engine.Content;

/// <summary>Finds the known word that is closest to a misspelt one.</summary>
static class Suggestion
{
    /// <summary>"; did you mean "color"?" or ".", whichever helps.</summary>
    public static string For(string written, IEnumerable<string> known)
    {
        string? best = null;
        int bestDistance = Math.Max(written.Length / 3, 1) + 1;
        foreach (string word in known)
        {
            int distance = Distance(written, word);
            if (distance >= bestDistance) continue;
            (best, bestDistance) = (word, distance);
        }

        return best != null ? $"; did you mean \"{best}\"?" : ".";
    }

    /// <summary>The edit distance, with swaps of neighbouring letters, ignoring case.</summary>
    static int Distance(string a, string b)
    {
        int[,] steps = new int[a.Length + 1, b.Length + 1];
        for (int i = 0; i <= a.Length; i++) steps[i, 0] = i;
        for (int j = 0; j <= b.Length; j++) steps[0, j] = j;
        for (int i = 1; i <= a.Length; i++)
        {
            for (int j = 1; j <= b.Length; j++)
            {
                int change = steps[i - 1, j - 1] + (Same(i - 1, j - 1) ? 0 : 1);
                steps[i, j] = Math.Min(change, Math.Min(steps[i - 1, j], steps[i, j - 1]) + 1);
                if (i > 1 && j > 1 && Same(i - 1, j - 2) && Same(i - 2, j - 1))
                    steps[i, j] = Math.Min(steps[i, j], steps[i - 2, j - 2] + 1);
            }
        }

        return steps[a.Length, b.Length];

        bool Same(int i, int j) => char.ToLowerInvariant(a[i]) == char.ToLowerInvariant(b[j]);
    }
}
