using System.Collections.Concurrent;
using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Icons;

/// <summary>Icons of the openly licensed set, turned into pixels by the small script beside this project.</summary>
static class Emoji
{
    const int PixelSize = 512;

    static readonly string s_folder = Path.Combine(Folders.Work, "emoji");
    static readonly ConcurrentDictionary<string, SKImage> s_images = [];
    static readonly Lock s_lock = new();

    /// <summary>Rasterises the icons that no earlier run has, which is faster in one batch than one by one.</summary>
    static void Load(params string[] names)
    {
        using var _ = s_lock.EnterScope();
        string[] missing = [.. names.Where(name => !File.Exists(FileOf(name)))];
        if (missing.Length > 0)
        {
            Packages.Install();
            Command.Run("node", ["emoji.js", s_folder, $"{PixelSize}", .. missing], Folders.Tool);
        }
        foreach (string name in names) s_images.GetOrAdd(name, SKImage.FromEncodedData(FileOf(name)));
    }

    public static IEnumerable<Picture> All(int scale, params string[] names)
    {
        Load(names);
        return names.Select(name => Icon.Make(name, canvas => Draw(canvas, name), scale));
    }

    /// <summary>Draws an icon 100 across around the origin.</summary>
    public static void Draw(SKCanvas canvas, string name)
    {
        if (!s_images.ContainsKey(name)) Load(name);
        canvas.DrawImage(
            s_images[name], Shapes.Around(0, 0, 100, 100), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }

    static string FileOf(string name) => Path.Combine(s_folder, name + ".png");
}
