using Core.Texts;
using Engine.UI;

namespace Core.Boosters;

/// <summary>Names the level that unlocks a booster.</summary>
public sealed class UnlockLevelLabel : Component
{
    [Authored] Booster m_booster = null!;
    [Authored] Text m_label = null!;

    public override void OnEnable() => m_label.Value = Loc.LevelHeader(m_booster.UnlockLevel);
}
