using System.Globalization;

namespace Core.Texts;

/// <summary>Levels as a remote setting lists them: 5,10,15.</summary>
public static class LevelList
{
    /// <summary>Null if there is none, or if any part isn't a plain number.</summary>
    public static int[]? Parse(string? raw)
    {
        if (string.IsNullOrEmpty(raw)) return null;
        string[] parts = raw.Split(',');
        int[] levels = new int[parts.Length];
        for (int i = 0; i < parts.Length; i++)
        {
            if (!int.TryParse(parts[i], NumberStyles.None, CultureInfo.InvariantCulture, out levels[i])) return null;
        }

        return levels;
    }
}
