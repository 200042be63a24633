using Engine.Drawing;
using Engine.UI;

namespace SpriteHelpers;

/// <summary>Steps an image through sprites per rendered frame, not by time.</summary>
public sealed class SpriteSheetAnimation : Component
{
    int m_index;

    [Authored] public Image? Image { get; set; }

    [Authored] public List<Sprite> Sprites { get; set; } = [];

    /// <summary>The first sprite.</summary>
    [Authored] public int Offset { get; set; }

    /// <summary>Sprites a frame; below 0 it runs backwards.</summary>
    [Authored] public int Speed { get; set; } = 1;

    public override void OnEnable() => m_index = Offset;

    public override void OnUpdate()
    {
        if (Image == null || Sprites.Count == 0) return;
        m_index = (m_index % Sprites.Count + Sprites.Count) % Sprites.Count;
        Image.Sprite = Sprites[m_index];
        m_index += Speed;
    }
}
