using System.Collections;
using Core.Gameplay;
using Core.Texts;
using Engine.Animation;
using Engine.Languages;
using Engine.Loop;
using Engine.UI;

namespace Core.UI;

/// <summary>The level's number on the menu. After a win it leaves with the old number and comes back with the new one.</summary>
public sealed class LevelTextView : Component
{
    /// <summary>Seconds into the animation at which the number is out of sight.</summary>
    const float ChangeSeconds = 1.1f;

    /// <summary>Carries the number; its trigger is "OutIn".</summary>
    [Authored] Animator? m_planeAnimator;

    public override void OnEnable()
    {
        if (m_planeAnimator != null) m_planeAnimator.Rebind();
        Localization.SelectedLocaleChanged += WriteCurrent;
        WriteCurrent(null);
        if (LevelController.lastLevelState != LastPlayedLevelState.Win) return;
        if (m_planeAnimator != null) m_planeAnimator.SetTrigger("OutIn");
        if (PlayerLevel.Value > 1) StartRoutine(CountOn());
    }

    public override void OnDisable() => Localization.SelectedLocaleChanged -= WriteCurrent;

    IEnumerator CountOn()
    {
        Write(PlayerLevel.Value - 1);
        yield return Wait.Seconds(ChangeSeconds);
        WriteCurrent(null);
    }

    void WriteCurrent(Locale? locale) => Write(PlayerLevel.Value);

    void Write(int level)
    {
        Get<Text>()!.Value = Loc.LevelHeader(level);
        var button = Owner.GetAbove<PlayButtonDifficultyStyle>();
        if (button != null) button.Apply(level);
    }
}
