namespace Engine.UI.Fonts;

/// <summary>
/// The holes in letters such as o and 0. A thick outline nearly fills them and would leave a speck in the middle, so small holes
/// are made shallow: their distances are reduced until an outline fills them completely.
/// </summary>
static class Counters
{
    /// <summary>Holes that reach no farther from the letter, as a share of the font size.</summary>
    const float SmallDepth = 0.11f;

    /// <summary>What is left of their depth; any outline that is wider fills them.</summary>
    const float FilledDepth = 0.055f;

    const int Edge = 127;

    public static void MakeShallow(byte[] field, int width, int height)
    {
        bool[] isKnown = new bool[field.Length];
        var hole = new List<int>();
        for (int i = 0; i < field.Length; i++)
        {
            if (isKnown[i] || field[i] > Edge) continue;
            bool isOpen = Collect(field, width, height, i, isKnown, hole);
            if (isOpen || hole.Exists(at => field[at] < Value(SmallDepth))) continue;
            foreach (int at in hole) field[at] = Math.Max(field[at], Value(FilledDepth));
        }
    }

    /// <summary>Finds all that can be reached without crossing the letter; true if that leads out of the picture.</summary>
    static bool Collect(byte[] field, int width, int height, int start, bool[] isKnown, List<int> into)
    {
        bool isOpen = false;
        into.Clear();
        into.Add(start);
        isKnown[start] = true;
        for (int i = 0; i < into.Count; i++)
        {
            var (y, x) = Math.DivRem(into[i], width);
            if (x == 0 || y == 0 || x == width - 1 || y == height - 1)
            {
                isOpen = true;
                continue;
            }

            foreach (int next in (ReadOnlySpan<int>)[into[i] - 1, into[i] + 1, into[i] - width, into[i] + width])
            {
                if (isKnown[next] || field[next] > Edge) continue;
                isKnown[next] = true;
                into.Add(next);
            }
        }

        return isOpen;
    }

    static byte Value(float depth) => (byte)(127.5f - depth * DistanceField.EmSize / DistanceField.Reach * 127.5f);
}
