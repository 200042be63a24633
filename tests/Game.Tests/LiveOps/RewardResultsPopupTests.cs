using Core.Economy;
using Core.LiveOps;
using Core.Shop.Data;
using Core.UI;
using Engine.Input;
using Game.Tests.UI;

namespace Game.Tests.LiveOps;

public sealed class RewardResultsPopupTests : HubTest
{
    public RewardResultsPopupTests() => PlayerInput.Connect();

    [Theory]
    [InlineData(1, false)]
    [InlineData(7, false)]
    [InlineData(3, true)]
    public void Every_reward_gets_a_tile_and_a_claim_ends_the_showing_once(int count, bool claimThrows)
    {
        GameResourceType[] types =
        [
            GameResourceType.Coin, GameResourceType.BigBall, GameResourceType.InfiniteLives, GameResourceType.Lightning,
            GameResourceType.Piercing, GameResourceType.Barrage, GameResourceType.FairyDust,
        ];
        var (claims, closes) = (0, 0);
        Hub.DartNightResults.Show([.. types.Take(count).Select(type => new Reward(type, 5))], Claim, () => closes++, "steps");
        var popup = Hub.DartNightResults.Get<RewardResultsPopup>()!;
        RunSeconds(2);
        Assert.Equal(count, popup.Owner.GetAllBelow<UIRewardItem>().Count);

        popup.OnClaimClicked();
        popup.OnClaimClicked();
        RunSeconds(3);
        Assert.Equal((1, 1, claimThrows ? 1 : 0), (claims, closes, TakeProblems().Length));
        Assert.False(Hub.IsAnyBlockingUIShown || UIInputBlocker.Instance.IsBlocked);

        void Claim()
        {
            claims++;
            if (claimThrows) throw new InvalidOperationException();
        }
    }

    [Theory]
    [InlineData(GameResourceType.Coin)]
    [InlineData(GameResourceType.BigBall)]
    [InlineData(GameResourceType.InfiniteLives)]
    public void A_click_after_the_claim_lands_what_still_flies(GameResourceType type)
    {
        Hub.DartNightResults.Show([new Reward(type, 60)], static () => { }, null, "steps");
        RunSeconds(2);
        Hub.DartNightResults.Get<RewardResultsPopup>()!.OnClaimClicked();
        RunSeconds(0.1);
        Finger.Press(540, 960).Lift();      // a double click
        RunSeconds(0.3);
        Assert.True(Hub.DartNightResults.IsShown && UIInputBlocker.Instance.IsBlocked);

        Finger.Press(540, 960).Lift();
        RunSeconds(0.15);
        Assert.False(Hub.DartNightResults.IsShown || UIInputBlocker.Instance.IsBlocked || RewardCoinCollector.Instance!.IsPlaying);
        RunSeconds(2);
    }
}
