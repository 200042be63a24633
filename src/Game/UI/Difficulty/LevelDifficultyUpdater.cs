using Core.Gameplay;

namespace Core.UI;

/// <summary>Goes on the root of a styled area and passes a level's difficulty to its modifiers whenever it is shown.</summary>
public sealed class LevelDifficultyUpdater : Component
{
    [Authored] bool m_isEnabled = true;

    /// <summary>All modifiers below this object, unless some are listed.</summary>
    [Authored] List<LevelDifficultyVisualModifier> m_visualModifiers = [];

    public override void OnEnable() => Refresh();

    public void Refresh()
    {
        if (m_isEnabled) SetLevelDifficulty(LevelDifficultyResolver.Resolve(PlayerLevel.Value));
    }

    public void SetLevelDifficulty(LevelDifficulty difficulty)
    {
        if (!m_isEnabled) return;
        if (m_visualModifiers.Count == 0) FetchVisualModifiers();
        foreach (var modifier in m_visualModifiers)
        {
            if (modifier != null) modifier.SetLevelDifficulty(difficulty);
        }
    }

    void FetchVisualModifiers() => m_visualModifiers = Owner.GetAllBelow<LevelDifficultyVisualModifier>(includeInactive: true);
}
