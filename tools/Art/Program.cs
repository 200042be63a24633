/*
 * Runs the art jobs named on the command line, in that order, and returns 0, or 1 with a usage
 * line when no name is given or one is unknown. Built-in jobs and those of the features share one
 * dictionary, whose keys serve as the valid names, the meaning of "all" and the usage text. The
 * word "measure" is handled before that and leads to a sound report instead.
 */
using Art;
using Art.Atlas;
using Art.Effects;
using Art.Icons;
using Art.Music;
using Art.Sound;
using Art.Toys;
using Art.Ui;

if (args is ["measure", .. var files])
{
    SoundReport.Write(files);
    return 0;
}

var jobs = new Dictionary<string, Action>
{
    ["fonts"] = Packages.CopyFonts,
    ["ui"] = () =>
    {
        SpriteAtlas.Write("art/ui", UiPictures());
        WindowIcon.Write();
    },
    ["icons"] = () => SpriteAtlas.Write("art/icons", IconPictures.Icons()),
    ["avatars"] = () => SpriteAtlas.Write("art/avatars", IconPictures.Avatars()),
    ["large"] = () => SpriteAtlas.Write("art/large", IconPictures.Large()),
    ["toys"] = () => SpriteAtlas.Write("art/toys", IconPictures.Toys()),
    ["ground"] = () => SpriteAtlas.Write("art/ground", [.. Decks.All(), .. Mounds.All(), .. Tufts.All()]),
    ["effects"] = () => SpriteAtlas.Write("art/effects", [.. Particles.All(), .. Puffs.All(), .. Pieces.All()]),
    ["sound"] = () =>
    {
        InterfaceSounds.Write();
        HitSounds.Write();
        LevelSounds.Write();
        Ambience.Write();
    },
    ["music"] = () =>
    {
        MenuMusic.Write();
        ArenaMusic.Write();
        TempoMusic.Write();
        Jingles.Write();
    },
};
// Add throws when a feature takes a name already in use. This has to come before wanted is worked
// out, or "all" would miss the features.
foreach (var feature in FeatureArt.FindAll()) jobs.Add(feature.Name, feature.Write);

string[] wanted = args is ["all"] ? [.. jobs.Keys] : args;
// Names are checked before the first job runs, so a typo leaves nothing half done.
if (wanted.Length == 0 || wanted.Any(job => !jobs.ContainsKey(job)))
{
    Console.Error.WriteLine($"Usage: dotnet run --project tools/Art -- {string.Join('|', jobs.Keys)}|all|measure");
    return 1;
}
foreach (string job in wanted) jobs[job]();
return 0;

static IEnumerable<Picture> UiPictures() =>
    [.. Basics.All(), .. Glyphs.All(), .. Buttons.All(), .. Popups.All(), .. Ribbons.All(), .. Pills.All(), .. Menu.All()];
