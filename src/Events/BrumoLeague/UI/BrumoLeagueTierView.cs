using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>Gives a screen, row or card the look of a tier. Each instance references only the parts that it has.</summary>
public sealed class BrumoLeagueTierView : Component
{
    [Authored] BrumoLeagueTierVisualConfig m_tierVisualConfig = null!;
    [Authored] List<Image> m_cups = [], m_collectibles = [], m_flags = [], m_ribbons = [], m_tinted = [];
    [Authored] List<Text> m_names = [], m_gradientTexts = [];

    /// <summary>Each is shown in its own tier alone.</summary>
    [Authored] List<BrumoLeagueTierObject> m_tierObjects = [];

    public void Show(BrumoLeagueTier tier)
    {
        foreach (var each in m_tierObjects) each.Root.SetActive(each.Tier == tier);
        if (!m_tierVisualConfig.TryGetVisual(tier, out var visual)) return;

        foreach (var image in m_cups) image.Sprite = visual.Cup;
        foreach (var image in m_collectibles) image.Sprite = visual.Collectible;
        foreach (var image in m_flags) image.Sprite = visual.Flag;
        foreach (var image in m_ribbons) image.Sprite = visual.Ribbon;
        foreach (var image in m_tinted) image.Color = visual.BGColor;
        foreach (var text in m_names) (text.Style, text.Value) = (visual.Lettering, Loc.Get(visual.NameLocKey));
        foreach (var text in m_gradientTexts) (text.Style, text.Gradient) = (visual.Lettering, visual.Gradient);
    }

    public sealed class BrumoLeagueTierObject
    {
        [Authored] public BrumoLeagueTier Tier { get; set; }
        [Authored] public SceneObject Root { get; set; } = null!;
    }
}
