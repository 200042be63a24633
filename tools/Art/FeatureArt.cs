using System.Text.Json;
using Art.Atlas;

namespace Art;

/// <summary>
/// Draws what one feature needs. Every class derived from this one is found and becomes a job: <c>DartNight</c> is the job
/// "dart-night" and writes to content/features/dart-night.
/// </summary>
abstract class FeatureArt
{
    public string Name => JsonNamingPolicy.KebabCaseLower.ConvertName(GetType().Name);

    /// <summary>Under content/.</summary>
    protected string Folder => $"features/{Name}";

    /// <summary>
    /// Those of <see cref="Sprites"/> that are seen outside the feature's own screens, as on its menu button. They get a small
    /// texture of their own, so that the menu doesn't keep every feature's atlas in memory.
    /// </summary>
    protected virtual string[] MenuSprites => [];

    public static IEnumerable<FeatureArt> FindAll() => typeof(FeatureArt).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(FeatureArt)) && !type.IsAbstract)
        .Select(type => (FeatureArt)Activator.CreateInstance(type)!)
        .OrderBy(feature => feature.Name, StringComparer.Ordinal);

    public void Write()
    {
        if (Sprites().ToList() is { Count: > 0 } sprites) SpriteAtlas.Write($"{Folder}/art", sprites, MenuSprites);
        foreach (var backdrop in Backdrops()) PictureFile.Write($"{Folder}/{backdrop.Name}", backdrop);
        WriteSounds();
    }

    /// <summary>The feature's atlas: "features/dart-night/art/NAME".</summary>
    protected virtual IEnumerable<Picture> Sprites() => [];

    /// <summary>Large pictures, each a texture of its own: "features/dart-night/NAME".</summary>
    protected virtual IEnumerable<Picture> Backdrops() => [];

    protected virtual void WriteSounds() { }

    /// <summary>Writes the sound file "features/dart-night/sound/NAME".</summary>
    protected void WriteEffect(string name, Sound.Synth synth, double peakDb) =>
        Sound.SoundFile.WriteEffect(name, synth, peakDb, $"{Folder}/sound");
}
