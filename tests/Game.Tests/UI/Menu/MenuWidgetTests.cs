using Core.LiveOps.Journey;
using Core.UI;
using Engine.Content;
using Engine.Input;
using Engine.Loop;
using Engine.UI;

namespace Game.Tests.UI;

public sealed class MenuWidgetTests : HubTest
{
    const string Carousel = """
        <AutoSlider viewport="." content="Row"/>
        <Object name="Row">
          <Rect stretch="true"/>
          <Object name="A"><Rect/></Object><Object name="B"><Rect/></Object><Object name="C"><Rect/></Object>
        </Object>
        """;

    const string Board = """
        <Image color="ink"/>
        <Storyboard pages="A, B" indicators="BarA, BarB" parentObject="."/>
        <Object name="A"><StoryboardPage/></Object><Object name="BarA"><StoryboardPageIndicator fillSpeed="0.5"/></Object>
        <Object name="B"><StoryboardPage/></Object><Object name="BarB"><StoryboardPageIndicator fillSpeed="0.5"/></Object>
        """;

    public MenuWidgetTests() => PlayerInput.Connect();

    [Fact]
    public void The_carousel_goes_round_until_somebody_holds_it()
    {
        var slider = Show<AutoSlider>(Carousel);
        var pages = new List<int>();
        slider.PageChanged += pages.Add;
        RunSeconds(6.9);
        Assert.Equal([1, 2, 0], pages);
        Assert.True(slider.IsSliding && slider.Owner.FindBelow("A")!.Position.X > slider.Owner.FindBelow("C")!.Position.X);

        var holder = new SceneObject("Holder").Add<CanvasGroup>();
        slider.Lock(holder);
        RunSeconds(5);
        Assert.Equal((0, false), (slider.CurrentPageIndex, slider.IsSliding));
        holder.Owner.SetActive(false);
        RunSeconds(2.1);
        Assert.Equal(1, slider.CurrentPageIndex);

        slider.Owner.FindBelow("A")!.SetActive(false);
        RunFrames(1);
        Assert.Equal((0, 2), (slider.CurrentPageIndex, slider.PageCount));
    }

    [Theory]
    [InlineData(-100, 0, 1)]     // a flick
    [InlineData(-100, 10, 0)]    // the same, but the finger rested
    [InlineData(800, 10, 2)]     // back from the first page to the last
    [InlineData(-2400, 10, 2)]   // past a whole page
    public void A_drag_turns_the_carousel_by_its_speed_or_its_length(int pixels, int restingFrames, int page)
    {
        var slider = Show<AutoSlider>(Carousel);
        Finger.Press(540, 960).Move(pixels, 0, 4).Rest(restingFrames).Lift();
        RunSeconds(0.5);
        Assert.Equal((page, false), (slider.CurrentPageIndex, slider.IsSliding));
        Assert.Equal(-1080 * page, Rect.Of(slider.Owner.Find("Row"))!.AnchoredPosition.X);
    }

    [Fact]
    public void A_storyboard_pauses_under_a_finger_turns_by_taps_and_ends_once()
    {
        var board = Show<Storyboard>(Board);
        int ends = 0;
        board.Finished += () => ends++;
        Finger.Press(900, 960).Rest(200).Lift();
        Assert.Equal(0, board.CurrentPageIndex);
        Finger.Press(900, 960).Lift();
        Assert.Equal(1, board.CurrentPageIndex);
        Finger.Press(100, 960).Lift();
        RunSeconds(3.8);
        Assert.Equal((1, 0), (board.CurrentPageIndex, ends));
        RunSeconds(3);
        Assert.Equal((1, true), (ends, board.Owner.ActiveSelf));
    }

    [Theory]
    [InlineData(-96, true)]
    [InlineData(-104, false)]
    [InlineData(300, true)]
    public void A_long_pull_downwards_dismisses_a_storyboard(int pixels, bool stays)
    {
        var board = Show<Storyboard>(Board);
        Finger.Press(900, 960).Move(0, pixels, 4).Lift();
        Assert.Equal((stays, 0), (board.Owner.ActiveSelf, board.CurrentPageIndex));
    }

    [Theory]
    [InlineData(3400, 4)]
    [InlineData(3000, 4)]
    [InlineData(50, 1)]
    [InlineData(2500, 3)]
    public void The_clock_turns_once_for_each_second_that_is_left(long milliseconds, int turns)
    {
        var clock = Show<TimerAnimator>("""<TimerAnimator clockHand="."/>""");
        clock.Initialize(milliseconds);
        for (int frame = 0; frame < 300; frame++)
        {
            MoveClock(TimeSpan.FromSeconds(1 / 60.0));
            RunFrames(1);
        }

        Assert.Equal(0, Engine.Maths.Angles.Difference(-90 * turns, clock.Owner.LocalEulerAngles.Z), 0.1f);
    }

    [Theory]
    [InlineData(19, true)]
    [InlineData(21, false)]
    public void A_tap_opens_the_journey_and_a_drag_does_not(int pixels, bool opens)
    {
        Show<JourneyScreenTrigger>("""
            <Image color="ink"/>
            <JourneyScreenTrigger requireUnlocked="false" autoClaimFlow="features/journey/flows/AutoClaim"/>
            """);
        Finger.Press(540, 960).Move(0, pixels, 4).Lift();
        Assert.Equal(opens, Hub.JourneyUI.IsShown);
    }

    static T Show<T>(string content) where T : class
    {
        string folder = Directory.CreateDirectory(Path.Combine(App.DataFolder, "content")).FullName;
        File.WriteAllText(
            Path.Combine(folder, "Widget.xml"), $"""<Object name="Widget"><Rect stretch="true"/>{content}</Object>""");
        ContentFiles.AddFolder(folder);
        var widget = Assets.Load<SceneObject>("Widget").Clone(Hub.LayerRoot(ScreenLayer.Popups));
        RunFrames(1);
        return widget.Get<T>()!;
    }
}
