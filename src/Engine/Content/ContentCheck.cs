using Engine.Assets;
using Engine.Audio;
using Engine.Logging;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Reads all authored files at once, so that no mistake waits until a player meets it.</summary>
public static class ContentCheck
{
    /// <summary>Every mistake goes to the log. Returns the number of files.</summary>
    public static int ReadEverything()
    {
        string[] files = ContentFiles.List("", ".xml");
        foreach (string path in files)
        {
            try { Read(path); }
            catch (DamagedFileException)
            {
                // Its mistakes are in the log already.
            }
            catch (Exception e) { EngineLog.Error(e.Message); }
        }

        foreach (var clip in Assets.Assets.Loaded<AudioClip>()) clip.FinishDecoding();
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
            : Assets.Assets.KindNamed(root.Name) ?? TextFormats.KindNamed(root.Name) ?? typeof(DataAsset);
        Assets.Assets.Find(kind, path[..^".xml".Length]);
    }

    /// <summary>"@key" has to be in the string tables, if those have been read.</summary>
    static void CheckTexts(ContentFile file, ContentElement element)
    {
        if (!Localization.Localization.IsInitialized) return;
        foreach (var (name, text, line) in element.Attributes)
        {
            if (!text.StartsWith('@') || Localization.Localization.TryGet(text[1..], out _)) continue;
            file.Report(line, $"{name} is \"{text}\", but no table of content/strings has that key.");
        }

        foreach (var child in element.Children) CheckTexts(file, child);
    }
}
