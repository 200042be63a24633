using Art;
using Art.Atlas;
using Art.Effects;
using Art.Icons;
using Art.Music;
using Art.Preview;
using Art.Sound;
using Art.Toys;
using Art.Ui;

var jobs = new Dictionary<string, Action>
{
    ["fonts"] = Packages.CopyFonts,
    ["ui"] = () =>
    {
        SpriteAtlas.Write(Folders.Content, "ui", UiPictures());
        WindowIcon.Write();
    },
    ["icons"] = () =>
    {
        SpriteAtlas.Write(Folders.Content, "icons", IconPictures.Icons());
        SpriteAtlas.Write(Folders.Content, "avatars", IconPictures.Avatars());
        SpriteAtlas.Write(Folders.Content, "scenery", IconPictures.Scenery());
        SpriteAtlas.Write(Folders.Content, "large", IconPictures.Large());
    },
    ["toys"] = () => SpriteAtlas.Write(Folders.Content, "toys", IconPictures.Toys()),
    ["ground"] = () => SpriteAtlas.Write(Folders.Content, "ground", [.. Decks.All(), .. Mounds.All()]),
    ["effects"] = () => SpriteAtlas.Write(Folders.Content, "effects", [.. Particles.All(), .. Puffs.All(), .. Pieces.All()]),
    ["sound"] = () =>
    {
        InterfaceSounds.Write();
        HitSounds.Write();
        LevelSounds.Write();
    },
    ["music"] = () =>
    {
        MenuMusic.Write();
        GameplayMusic.Write();
        TempoMusic.Write();
        Jingles.Write();
    },
    ["preview"] = Previews.Write,
};

string[] wanted = args is ["all"] ? [.. jobs.Keys] : args;
if (wanted.Length == 0 || wanted.Any(job => !jobs.ContainsKey(job)))
{
    Console.Error.WriteLine($"Usage: dotnet run --project tools/Art -- {string.Join('|', jobs.Keys)}|all");
    return 1;
}
foreach (string job in wanted) jobs[job]();
return 0;

static IEnumerable<Picture> UiPictures() =>
    [.. Basics.All(), .. Glyphs.All(), .. Buttons.All(), .. Popups.All(), .. Ribbons.All(), .. Pills.All(), .. Menu.All()];
