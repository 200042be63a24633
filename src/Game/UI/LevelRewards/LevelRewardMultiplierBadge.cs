using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>The "x3" or "x5" on the play button of a hard level. It hides itself where rewards aren't multiplied.</summary>
public sealed class LevelRewardMultiplierBadge : LevelDifficultyVisualModifier
{
    [Authored] Image? m_frame;
    [Authored] Sprite? m_hardSprite;
    [Authored] Sprite? m_superHardSprite;
    [Authored] MultiLayerText? m_multiplierLabel;
    [Authored] DifficultyTextMaterial[] m_textMaterials = [];

    public override void SetLevelDifficulty(LevelDifficulty difficulty)
    {
        int multiplier = LevelRewardMultiplierFeature.GetMultiplier(difficulty);
        Owner.SetActive(LevelRewardMultiplierFeature.Enabled && multiplier > 1);
        if (!Owner.ActiveSelf) return;

        bool isSuperHard = difficulty == LevelDifficulty.SuperHard;
        var sprite = isSuperHard ? m_superHardSprite : m_hardSprite;
        if (m_frame != null && sprite != null) m_frame.Sprite = sprite;
        if (m_multiplierLabel != null) m_multiplierLabel.SetText($"x{multiplier}");
        foreach (var entry in m_textMaterials)
        {
            var style = isSuperHard ? entry.SuperHard : entry.Hard;
            if (entry.Label != null && style != null) entry.Label.Style = style;
        }
    }

    public sealed class DifficultyTextMaterial
    {
        [Authored] public Text? Label { get; set; }

        [Authored] public TextStyle? Hard { get; set; }

        [Authored] public TextStyle? SuperHard { get; set; }
    }
}
