using Engine.Content;
using Engine.Loop;
using Glyphs;

// Regenerates content/fonts/glyphs.bin. Run it after a font was added or changed: dotnet run --project tools/Glyphs
App.ContentFolder = FindContent();
var bakery = new GlyphBakery();
foreach (string file in ContentFiles.List("fonts", ".ttf")) bakery.Add(Path.ChangeExtension(file, null));
bakery.Write();

static string FindContent()
{
    for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
    {
        string content = Path.Combine(folder.FullName, "content");
        if (Directory.Exists(Path.Combine(content, "fonts"))) return content;
    }

    throw new DirectoryNotFoundException("There is no content folder above the program.");
}
