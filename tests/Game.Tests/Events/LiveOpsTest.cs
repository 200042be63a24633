using Core.LiveOps;

namespace Game.Tests.Events;

/// <summary>Base of the tests of one event or offer.</summary>
public abstract class LiveOpsTest : GameTest
{
    protected static int Coins => Variable.Get<IntVariable>("Int_Coin").Value;

    protected static int Level
    {
        get => Variable.Get<IntVariable>("Int_CurrentLevel").Value;
        set => Variable.Get<IntVariable>("Int_CurrentLevel").Value = value;
    }

    /// <summary>Most features wait for this before they start a round.</summary>
    protected static void PassFirstLevelOfLaunch() => MainSequenceService.Instance.ExitInitialPhase();
}
