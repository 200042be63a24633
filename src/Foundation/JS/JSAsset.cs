using Engine.Content;
using Engine.Objects;

namespace Foundation.JS;

/// <summary>A script that ships with the game. Its text is in a .js file, which is read when it is first needed.</summary>
public sealed class JSAsset : DataAsset
{
    /// <summary>A path under content/, without its ending.</summary>
    [Authored] string m_file = "";

    public string Source
    {
        get => field ??= m_file.Length > 0 ? ContentFiles.ReadText(m_file + ".js") : "";
        set;
    }

    public override void OnLoaded()
    {
        if (m_file.Length > 0) Name = Path.GetFileName(m_file);
    }
}
