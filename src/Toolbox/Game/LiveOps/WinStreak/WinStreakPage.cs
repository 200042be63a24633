using Core.Texts;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps.WinStreak;

/// <summary>The win streak in the play popup, or the level that opens it.</summary>
public sealed class WinStreakPage : PlayPopupPage
{
    const int UnlockLevel = 35;

    public override bool ShouldBuild => WinStreakFeature.Enabled;

    public override void Refresh(SceneObject page)
    {
        bool isUnlocked = PlayerLevel.Value >= UnlockLevel;
        page.Find("WinStreak")!.SetActive(isUnlocked);
        page.Find("LockedWinStreak")!.SetActive(!isUnlocked);
        page.Find("LockedWinStreak/m_winStreakUnlockText")!.Get<Text>()!.Value = Loc.Get("unlocks_at", ("number", UnlockLevel));
    }
}
