using Core.Gameplay;
using Engine.Drawing;

namespace Core.LiveOps.DailyTask;

/// <summary>The pictures of tasks.</summary>
public sealed class DailyTaskTaskIconConfig : DataAsset
{
    [Authored] Dictionary<DailyTaskCounterKind, Sprite> m_kindDefaults = [];
    [Authored] Dictionary<LevelDifficulty, Sprite> m_passLevelSpecialOverrides = [];

    public Sprite? GetIcon(DailyTaskCategory category)
    {
        var (kind, difficulty, obstacle) = category;
        if (DailyTaskSettings.NeedsDifficulty(kind) && m_passLevelSpecialOverrides.TryGetValue(difficulty, out var icon))
            return icon;
        if (DailyTaskSettings.NeedsObstacle(kind) && ToyKind.Of(obstacle) is var toy && toy != null) return toy.Icon;
        if (m_kindDefaults.TryGetValue(kind, out icon)) return icon;
        return kind switch
        {
            DailyTaskCounterKind.SpendCoin => m_kindDefaults.GetValueOrDefault(DailyTaskCounterKind.CollectCoin),
            DailyTaskCounterKind.PassLevelFirstTrySpecial
                when m_kindDefaults.TryGetValue(DailyTaskCounterKind.PassLevelSpecial, out icon) => icon,
            DailyTaskCounterKind.PassLevelFirstTry or DailyTaskCounterKind.PassLevelFirstTrySpecial =>
                m_kindDefaults.GetValueOrDefault(DailyTaskCounterKind.PassLevel),
            _ => null,
        };
    }
}
