namespace Core.Boosters;

/// <summary>The button of the Magic Wand. It stays lit through the show, which its overlay doesn't cover.</summary>
public sealed class FairyDustBoosterButton : BoosterButton
{
    protected override bool BoosterActive =>
        IsArmed || BoosterManager.Instance != null && BoosterManager.Instance.RunningSequence == BoosterDef;

    protected override bool ScreenActive => IsArmed;

    protected override float ScreenLingerSeconds => 0;
}
