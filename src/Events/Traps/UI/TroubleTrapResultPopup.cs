namespace Core.LiveOps.Traps;

/// <summary>A finisher's share of the pot, which is paid while this opens. Only coins and boosters fly.</summary>
public sealed class TroubleTrapResultPopup : RewardResultsPopup
{
    protected override bool FliesToLivesCounter => false;

    protected override bool FadesWithoutPlayButton => false;
}
