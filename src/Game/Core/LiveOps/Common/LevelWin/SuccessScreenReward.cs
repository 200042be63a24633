using Core.UI;

namespace Core.LiveOps;

/// <summary>The coins that the success popup pays every few levels, once all kinds of toys have been introduced.</summary>
/// <param name="LastUnlockLevel">-1 if nothing is ever introduced.</param>
public sealed record SuccessScreenReward(int Interval, long Amount, int LastUnlockLevel)
{
    public static SuccessScreenReward? FromScene(out string? error)
    {
        var view = UIController.Instance != null ? UIController.Instance.LevelSuccessUI.Get<ItemUnlockView>() : null;
        error = view != null ? null : "no ItemUnlockView in the loaded scenes (Canvas_Success in MainMenu)";
        return view != null ? view.PostUnlockReward : null;
    }

    public long RewardAt(int currentLevel) =>
        LastUnlockLevel >= 0 && LastUnlockLevel < currentLevel && (currentLevel - LastUnlockLevel) % Math.Max(1, Interval) == 0
            ? Amount : 0;
}
