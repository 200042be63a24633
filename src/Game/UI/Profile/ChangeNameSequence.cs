using Core.LiveOps;

namespace Core.UI;

/// <summary>The menu's flow that asks for a name on one level, unless the player has chosen one.</summary>
public sealed class ChangeNameSequence : BlockSequence
{
    public const string ShowLevelKey = "change_name_show_level";

    [Authored] int m_showAtLevel = 24;

    public override string Name => nameof(ChangeNameSequence);

    public override IReadOnlyList<ScreenSlot> Opens => [UIController.Instance!.NameChangeUI];

    public int ShowAtLevel => Config.Get(ShowLevelKey, m_showAtLevel);

    public override bool CanExecuteSequence() => PlayerLevel.Value == ShowAtLevel && !PlayerProfile.IsNameSet;

    public override string? FindRefusal() =>
        CanExecuteSequence() ? null : $"it opens at level {ShowAtLevel}, for a player without a name";

    public override bool WillExecuteBlockAction() => true;

    public override async Promise ExecuteSequenceAsync()
    {
        // The queue blocks input while a flow runs, and this popup has to be typed into.
        using var unblocked = UIInputBlocker.Instance.SaveAndReset();
        var popup = UIController.Instance!.NameChangeUI.Get<ChangeNamePopup>();
        if (popup != null) await popup.ShowAsync();
    }
}
