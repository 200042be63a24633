using System.Numerics;
using Core.Gameplay;
using Core.Texts;
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>Gives a button that starts a level the colours of that level's difficulty.</summary>
public sealed class PlayButtonDifficultyStyle : Component
{
    const float LabelPopSeconds = 0.2f;

    [Authored] Image m_buttonImage = null!;
    [Authored] SceneObject? m_frameImageNormal;
    [Authored] SceneObject? m_frameImageAlternative;
    [Authored] Text? m_levelText;

    /// <summary>Off where the label says something else, or a <see cref="LevelTextView"/> writes it.</summary>
    [Authored] bool m_writesLevel = true;

    [Authored] SceneObject? m_hardLabel;
    [Authored] SceneObject? m_superHardLabel;
    [Authored] LevelDifficultyVisualModifier? m_rewardBadge;
    [Authored] List<DifficultyStyle> m_styles = [];

    public override void OnEnable()
    {
        Apply();
        SetLevelText();
    }

    public void SetLevelText()
    {
        if (m_writesLevel && m_levelText != null) m_levelText.Value = Loc.LevelHeader(PlayerLevel.Value);
    }

    public void Apply() => Apply(PlayerLevel.Value);

    /// <param name="level">The one that the button names. After a win that is the old one for a moment.</param>
    public void Apply(int level)
    {
        var difficulty = LevelDifficultyResolver.Resolve(level);
        var style = m_styles.Find(style => style.Difficulty == difficulty);
        if (style != null && m_buttonImage.Sprite != style.ButtonInnerSprite) PastLook.Keep(Owner);
        ShowLabel(m_hardLabel, difficulty == LevelDifficulty.Hard ? style : null);
        ShowLabel(m_superHardLabel, difficulty == LevelDifficulty.SuperHard ? style : null);
        if (m_rewardBadge != null) m_rewardBadge.SetLevelDifficulty(difficulty);
        if (style == null) return;

        m_buttonImage.Sprite = style.ButtonInnerSprite;
        if (m_buttonImage.Owner.TryGet(out StateSprites? states)) states.Pressed = style.PressedSprite;
        if (m_frameImageNormal != null) m_frameImageNormal.SetActive(difficulty == LevelDifficulty.Normal);
        if (m_frameImageAlternative != null) m_frameImageAlternative.SetActive(difficulty != LevelDifficulty.Normal);
        if (m_levelText != null && style.TextMaterial != null) m_levelText.Style = style.TextMaterial;
    }

    static void ShowLabel(SceneObject? label, DifficultyStyle? style)
    {
        if (label == null) return;
        bool isShown = style is { ShowDifficultyLabel: true };
        if (isShown && !label.ActiveSelf && label.Parent!.IsActive)
        {
            label.LocalScale = Vector3.Zero;
            label.JTScale(Vector3.One, LabelPopSeconds, JTEase.OutBack);
        }

        label.SetActive(isShown);
        var text = label.GetBelow<Text>(includeInactive: true);
        if (text != null && style != null && style.DifficultyLabelMaterial != null) text.Style = style.DifficultyLabelMaterial;
    }
}

/// <summary>What a <see cref="PlayButtonDifficultyStyle"/> looks like before a level of one difficulty.</summary>
public sealed class DifficultyStyle
{
    [Authored] public LevelDifficulty Difficulty { get; set; }

    [Authored] public Sprite ButtonInnerSprite { get; set; } = null!;

    [Authored] public Sprite? PressedSprite { get; set; }

    [Authored] public TextStyle? TextMaterial { get; set; }

    [Authored] public bool ShowDifficultyLabel { get; set; }

    [Authored] public TextStyle? DifficultyLabelMaterial { get; set; }
}
