using System.Globalization;
using Engine.Maths;

namespace Engine.Content;

/// <summary>
/// Parses inline curves: comma-separated keys, each "time value", "time value tangent", or with an in and an out tangent. Keys
/// without tangents get smooth ones; the prefix "straight", "flat" or "steps" gives linear, flat or stepped ones. A single number
/// is a constant.
/// </summary>
static class CurveText
{
    public static object? Read(string text)
    {
        text = text.Trim();
        string style = text[..Math.Max(text.IndexOf(' '), 0)];
        if (style is not ("straight" or "flat" or "steps")) style = "";
        string[] items = text[style.Length..].Split(',');
        var points = new (float Time, float Value)[items.Length];
        float[][] keys = new float[items.Length][];
        for (int i = 0; i < items.Length; i++)
        {
            if (Numbers(items[i]) is not { } numbers) return null;
            if (items.Length == 1 && numbers.Length == 1) return Curve.Constant(numbers[0]);
            if (numbers.Length is < 2 or > 4 || (i > 0 && numbers[0] < points[i - 1].Time)) return null;
            keys[i] = numbers;
            points[i] = (numbers[0], numbers[1]);
        }

        var curve = style switch
        {
            "straight" => Curve.Straight(points),
            "steps" => Curve.Steps(points),
            "flat" => new Curve([.. points.Select(static p => new CurveKey(p.Time, p.Value))]),
            _ => Curve.Smooth(points),
        };
        if (!Array.Exists(keys, static k => k.Length > 2)) return curve;
        var withTangents = curve.Keys.ToArray();
        for (int i = 0; i < keys.Length; i++)
        {
            if (keys[i].Length > 2) withTangents[i] = new CurveKey(keys[i][0], keys[i][1], keys[i][2], keys[i][^1]);
        }

        return new Curve(withTangents);
    }

    static float[]? Numbers(string text)
    {
        string[] words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        float[] numbers = new float[words.Length];
        for (int i = 0; i < words.Length; i++)
        {
            if (!float.TryParse(words[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i])) return null;
        }

        return numbers;
    }
}
