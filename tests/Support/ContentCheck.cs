using System.Text.RegularExpressions;
using Engine.Audio;
using Engine.Languages;
using Engine.Logging;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Loads all authored files, so that errors are found before a player meets them.</summary>
public static partial class ContentCheck
{
    /// <summary>Every mistake goes to the log. Returns the number of files.</summary>
    public static int ReadEverything()
    {
        string[] files = ContentFiles.List("", ".xml");
        foreach (string path in files)
        {
            try { Read(path); }
            catch (Exception e) { EngineLog.Error(e.Message); }
        }

        StringCheck.CheckTables();
        foreach (var clip in Assets.Loaded<AudioClip>()) clip.FinishDecoding();
        return files.Length;
    }

    static void Read(string path)
    {
        var file = ContentFile.Read(path);
        if (file.Root is not { } root) return;
        CheckTexts(file, root);
        if (path.StartsWith(SceneFiles.Folder + "/", StringComparison.Ordinal))
        {
            new ContentBuilder(file).BuildScene();
            return;
        }

        var kind = root.Name is "Object" or "Use"
            ? typeof(SceneObject)
            : Assets.KindNamed(root.Name) ?? TextFormats.KindNamed(root.Name) ?? typeof(DataAsset);
        Assets.Find(kind, path[..^".xml".Length]);
    }

    /// <summary>"@key" has to be in the string tables, if those have been read; the game's own captions have to be keys.</summary>
    static void CheckTexts(ContentFile file, ContentElement element)
    {
        if (!Localization.IsInitialized) return;
        foreach (var (name, text, line) in element.Attributes)
        {
            if (text.StartsWith('@') && text.Length > 1)
            {
                if (!Localization.TryGet(text[1..], out _))
                    file.Report(line, $"{name} is \"{text}\", but no file of strings has that key.");
            }
            else if (IsCaption(name) && Word().IsMatch(Tag().Replace(text, "")) && ContentFiles.IsShipped(file.Path))
            {
                file.Report(
                    line, $"{name} is \"{text}\", but what players read is written as a key, such as \"@common.continue\".");
            }
        }

        foreach (var child in element.Children) CheckTexts(file, child);
    }

    static bool IsCaption(string attribute) => attribute == "text" || attribute.EndsWith(".text", StringComparison.Ordinal);

    /// <summary>A single letter, as in "x2", reads the same in every language.</summary>
    [GeneratedRegex(@"\p{L}{2}")]
    private static partial Regex Word();

    [GeneratedRegex("<[^>]*>")]
    private static partial Regex Tag();
}
