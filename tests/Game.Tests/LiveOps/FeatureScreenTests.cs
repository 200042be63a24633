using Core.Analytics;
using Core.LiveOps;
using Core.UI;
using Game.Tests.UI;

namespace Game.Tests.LiveOps;

public sealed class FeatureScreenTests : HubTest
{
    readonly List<string> m_told = [];

    [Theory]
    [InlineData(true, "Auto Manual")]
    [InlineData(false, "Auto")]
    public void The_feature_hears_of_openings_and_its_small_screens_close_with_the_large_one(bool countsEveryShow, string told)
    {
        var info = new FeatureScreen("ui/Popup");
        var screen = new FeatureScreen("ui/Popup")
        {
            Opening = cause => m_told.Add($"{cause}"),
            CountsEveryShow = countsEveryShow,
            ClosesAlso = [info],
        };
        screen.Show(true, OpenCause.Auto);
        screen.Show();
        info.Show();
        screen.CloseAtOnce();

        Assert.Equal((told, false), (string.Join(' ', m_told), Hub.IsAnyBlockingUIShown));
    }

    [Fact]
    public void A_new_skin_replaces_the_screen_only_while_it_is_hidden()
    {
        string? skin = "ui/Popup";
        var screen = new FeatureScreen("") { Skin = () => skin, Opening = _ => m_told.Add("opened") };
        screen.Show();
        var first = screen.Existing;
        skin = "ui/Card";
        Assert.Same(first, screen.Ensure());

        screen.CloseAtOnce();
        Assert.Equal("Card", screen.Ensure()!.Name);
        Assert.True(first == null);

        skin = null;
        Assert.False(screen.Show());
        Assert.Equal((1, 1), (m_told.Count, TakeProblems().Length));
    }

    [Fact]
    public void Each_showing_of_results_is_claimed_and_closed_at_most_once_and_in_order()
    {
        var slot = new ResultsSlot(Template<Results>("Results"), "dart_night")
        {
            ResultsOpened = kind => m_told.Add($"opened {kind}"),
            ResultsClosed = () => m_told.Add("told"),
        };
        Assert.True(slot.IsReady);
        Show(slot, "first");
        Show(slot, "second");
        var showing = slot.Get<Results>()!.Current!;
        showing.Claim();
        showing.Claim();
        Hub.CloseAllPopups();

        Assert.Equal(["opened first", "told", "closed first", "opened second", "claimed second", "told", "closed second"], m_told);
    }

    [Theory]
    [InlineData("missing", true, 2)]
    [InlineData("missing", false, 0)]
    [InlineData("ui/Card", true, 2)]        // a template without the popup
    public void Without_a_popup_the_rewards_are_settled_at_once_and_the_feature_is_not_told(
        string template, bool settles, int calls)
    {
        Show(new ResultsSlot(template) { SettlesWithoutPopup = settles, ResultsOpened = _ => m_told.Add("opened") }, "it");

        Assert.Equal(new[] { "claimed it", "closed it" }.Take(calls), m_told);
        Assert.Single(TakeProblems());
    }

    [Theory]
    [InlineData(false, false, true)]
    [InlineData(true, false, false)]
    [InlineData(true, true, true)]
    public void Boosters_fly_to_the_play_button_while_it_is_seen(bool isCovered, bool always, bool flies)
    {
        var slot = new ResultsSlot(Template<Results>("Results")) { AlwaysFliesToPlayButton = always };
        Hub.ShowPlayPopup(isCovered);
        Show(slot, "it");

        Assert.Equal(flies, slot.Get<Results>()!.Current!.BoosterTarget != null);
    }

    void Show(ResultsSlot slot, string name) =>
        slot.Show([new(Core.Shop.Data.GameResourceType.Coin, 10)], () => m_told.Add($"claimed {name}"),
            () => m_told.Add($"closed {name}"), name);

    sealed class Results : ResultsPopup
    {
        public ResultsShowing? Current { get; private set; }

        protected override void OnOpen(ResultsShowing results) => Current = results;
    }
}
