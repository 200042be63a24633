using Core.LiveOps;
using Core.Shop.Data;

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

    /// <summary>Lets tests expect what the content pays, so that none fails when a prize changes.</summary>
    protected static int CoinsIn(params IEnumerable<IEnumerable<ShopReward>?> prizes) => (int)prizes
        .SelectMany(static prize => prize ?? [])
        .Where(static reward => reward.Type == GameResourceType.Coin)
        .Sum(static reward => reward.Amount);

    /// <summary>Most features wait for this before they start a round.</summary>
    protected static void PassFirstLevelOfLaunch() => MainSequenceService.Instance.ExitInitialPhase();
}
