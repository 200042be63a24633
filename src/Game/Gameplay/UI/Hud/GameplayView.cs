/*
 * Chooses for each booster between a live button, a locked one and none, by comparing its unlock
 * level with the player's. Refresh finds the nearest unlock level still ahead and passes it to
 * Show for each booster. Taps on locked buttons have the UI controller tell the level. Refresh
 * runs at each enabling, so a level change while the view stays enabled needs another call.
 */
using Core.Boosters;
using Engine.UI.Widgets;

namespace Core.Gameplay.UI;

/// <summary>Shows each booster's button from its unlock level on, and for the next one a locked button that names the level.</summary>
public sealed class GameplayView : Component
{
    /// <summary>
    /// Stands for a level that is not reached, so that a missing booster needs no separate case in
    /// comparisons.
    /// </summary>
    const int Never = int.MaxValue;

    [Authored] Booster? m_infiniteBallsBooster;
    [Authored] Booster? m_bigBallBooster;
    [Authored] Booster? m_fairyDustBooster;
    [Authored] Booster? m_piercingBooster;
    [Authored] SceneObject? m_infiniteBallsButton;
    [Authored] SceneObject? m_bigBallButton;
    [Authored] SceneObject? m_fairyDustButton;
    [Authored] SceneObject? m_piercingBallButton;
    [Authored] Button? m_disabledInfiniteBallsButton;
    [Authored] Button? m_disabledBigBallButton;
    [Authored] Button? m_disabledFairyDustButton;
    [Authored] Button? m_disabledPiercingBallButton;

    public int InfiniteBallsUnlockLevel => m_infiniteBallsBooster != null ? m_infiniteBallsBooster.UnlockLevel : Never;

    public int BigBallUnlockLevel => m_bigBallBooster != null ? m_bigBallBooster.UnlockLevel : Never;

    public int FairyDustUnlockLevel => m_fairyDustBooster != null ? m_fairyDustBooster.UnlockLevel : Never;

    public override void OnCreate()
    {
        OnTap(m_disabledInfiniteBallsButton, ShowInfiniteBallUnlockText);
        OnTap(m_disabledBigBallButton, ShowBigBallUnlockText);
        OnTap(m_disabledFairyDustButton, ShowFairyDustUnlockText);
        OnTap(m_disabledPiercingBallButton, ShowPiercingBallUnlockText);
    }

    public override void OnEnable() => Refresh();

    public void Refresh()
    {
        // Level and next unlock are read once, so that the four pairs of buttons agree.
        int level = PlayerLevel.Value;
        int next = FindNextUnlock(level);
        Show(m_infiniteBallsButton, m_disabledInfiniteBallsButton, m_infiniteBallsBooster, level, next);
        Show(m_bigBallButton, m_disabledBigBallButton, m_bigBallBooster, level, next);
        Show(m_fairyDustButton, m_disabledFairyDustButton, m_fairyDustBooster, level, next);
        Show(m_piercingBallButton, m_disabledPiercingBallButton, m_piercingBooster, level, next);
    }

    public void ShowInfiniteBallUnlockText() => ShowUnlockText(InfiniteBallsUnlockLevel);

    public void ShowBigBallUnlockText() => ShowUnlockText(BigBallUnlockLevel);

    public void ShowFairyDustUnlockText() => ShowUnlockText(FairyDustUnlockLevel);

    public void ShowPiercingBallUnlockText() => ShowUnlockText(m_piercingBooster != null ? m_piercingBooster.UnlockLevel : 0);

    static void OnTap(Button? button, Action handler)
    {
        // Locked buttons are optional; one that isn't assigned gets no handler.
        if (button != null) button.Clicked.Add(handler);
    }

    /// <summary>The level of the one locked booster that is shown. On the first level none is, since nothing should distract.</summary>
    int FindNextUnlock(int level)
    {
        Booster?[] boosters = [m_infiniteBallsBooster, m_bigBallBooster, m_fairyDustBooster, m_piercingBooster];
        // With unlock levels 5, 8, 12 and 12, a player at level 8 gets 12, and both boosters of
        // that level show their locked button. Past the last unlock, the appended value keeps Min
        // from failing on an empty sequence.
        return level <= 1 ? Never
            : boosters.OfType<Booster>().Select(static booster => booster.UnlockLevel).Where(unlock => unlock > level)
                .Append(Never).Min();
    }

    static void Show(SceneObject? live, Button? locked, Booster? booster, int level, int next)
    {
        // A booster that isn't assigned hides both of its buttons.
        live.SetActiveIfPresent(booster != null && !booster.IsLockedAt(level));
        // Equality with the next level, not just being locked, keeps later boosters hidden: at
        // level 5 the one for 8 shows, the one for 12 doesn't.
        if (locked != null) locked.Owner.SetActive(booster != null && booster.UnlockLevel == next);
    }

    static void ShowUnlockText(int level)
    {
        if (UIController.Instance != null) UIController.Instance.TellUnlockLevel(level);
    }
}
