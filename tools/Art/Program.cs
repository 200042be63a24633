using Art;
using Art.Atlas;
using Art.Icons;
using Art.Ui;

var jobs = new Dictionary<string, Action>
{
    ["fonts"] = Packages.CopyFonts,
    ["ui"] = () => SpriteAtlas.Write(Folders.Content, "ui", UiPictures()),
    ["icons"] = () =>
    {
        SpriteAtlas.Write(Folders.Content, "icons", IconPictures.Icons());
        SpriteAtlas.Write(Folders.Content, "avatars", IconPictures.Avatars());
    },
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
