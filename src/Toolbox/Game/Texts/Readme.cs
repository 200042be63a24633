using Engine.Drawing;

namespace Core.Texts;

/// <summary>Notes for those who edit a folder of content. The game never shows them.</summary>
public sealed class Readme : DataAsset
{
    [Authored] public Texture? Icon { get; set; }

    [Authored] public string Title { get; set; } = "";

    [Authored] public List<Section> Sections { get; set; } = [];

    [Authored] public bool LoadedLayout { get; set; }

    public sealed class Section
    {
        [Authored] public string Heading { get; set; } = "";

        [Authored] public string Text { get; set; } = "";

        [Authored] public string LinkText { get; set; } = "";

        [Authored] public string Url { get; set; } = "";
    }
}
