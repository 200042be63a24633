using System.Globalization;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Content;

/// <summary>The named colours of content/palette.xml: "ink", "green" for a tone's base, "green.light" for another step.</summary>
public sealed class Palette : DataAsset
{
    const string Path = "palette";

    readonly Dictionary<string, Color> m_byName = [];

    [Authored] Dictionary<string, Color> m_colors = [];
    [Authored] List<Tone> m_tones = [];

    /// <summary>Reads hex digits or a name of the palette, with an opacity behind it if wanted: "ink 35%".</summary>
    public static bool TryRead(string text, out Color color)
    {
        if (text.StartsWith('#')) return Color.TryParse(text, out color);
        int space = text.IndexOf(' ');
        if (space > 0 && text.EndsWith('%'))
        {
            bool isShare = float.TryParse(text.AsSpan()[space..^1], CultureInfo.InvariantCulture, out float percent);
            bool isColor = TryRead(text[..space], out color);
            color = color.WithAlpha(percent / 100);
            return isShare && isColor;
        }

        color = default;
        var palette = Assets.Find<Palette>(Path);
        return palette != null && palette.m_byName.TryGetValue(text, out color);
    }

    public static Color Find(string name) =>
        TryRead(name, out var color) ? color : throw new ArgumentException($"The palette has no colour \"{name}\".");

    public override void OnLoaded()
    {
        foreach (var (name, color) in m_colors) m_byName[name] = color;
        foreach (var tone in m_tones) tone.AddTo(m_byName);
    }
}

/// <summary>Four shades of one colour: for the top of a face, its bottom, its shaded side and its rim.</summary>
sealed class Tone
{
    [Authored] string m_name = "";
    [Authored] Color m_light;
    [Authored] Color m_base;
    [Authored] Color m_deep;
    [Authored] Color m_dark;

    public void AddTo(Dictionary<string, Color> colors)
    {
        colors[m_name] = m_base;
        colors[m_name + ".light"] = m_light;
        colors[m_name + ".base"] = m_base;
        colors[m_name + ".deep"] = m_deep;
        colors[m_name + ".dark"] = m_dark;
    }
}
