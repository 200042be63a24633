using System.Globalization;
using Engine.Maths;

namespace Engine.Content;

/// <summary>
/// Parses inline gradients: comma-separated colours, each preceded by its time, or evenly spaced if none has a time.
/// </summary>
static class GradientText
{
    public static object? Read(string text)
    {
        string[] items = text.Split(',', StringSplitOptions.TrimEntries);
        var keys = new GradientKey[items.Length];
        for (int i = 0; i < items.Length; i++)
        {
            string item = items[i];
            int space = item.IndexOf(' ');
            float time = items.Length > 1 ? i / (items.Length - 1f) : 0;
            if (space > 0
                && float.TryParse(item.AsSpan(0, space), NumberStyles.Float, CultureInfo.InvariantCulture, out float given))
            {
                (time, item) = (given, item[(space + 1)..]);
            }
            if (!Palette.TryRead(item, out var color)) return null;
            keys[i] = new GradientKey(time, color);
        }

        return new Gradient(keys);
    }
}
