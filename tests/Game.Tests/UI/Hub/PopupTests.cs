using Core.UI;
using Engine.UI;
using Foundation.Promises;

namespace Game.Tests.UI;

public sealed class PopupTests : HubTest, IUIAnalyticsEventDataCustomizer
{
    readonly ScreenSlot m_slot;
    readonly List<string> m_answers = [], m_reports = [];

    public PopupTests() => m_slot = new ScreenSlot(Template<Question>("Question"));

    public enum Ending { Answered, AnsweredTwice, CloseButton, SwitchedOff, AllClosed, Destroyed, ThrowsWhileOpening, ThrowsLater }

    Question Popup => m_slot.Get<Question>()!;

    [Theory]
    [InlineData(Ending.Answered, "yes")]
    [InlineData(Ending.AnsweredTwice, "yes")]
    [InlineData(Ending.CloseButton, "harmless")]
    [InlineData(Ending.SwitchedOff, "harmless")]
    [InlineData(Ending.AllClosed, "harmless")]
    [InlineData(Ending.Destroyed, "harmless")]
    [InlineData(Ending.ThrowsWhileOpening, "harmless")]
    [InlineData(Ending.ThrowsLater, "harmless")]
    public void A_popup_answers_once_however_it_ends(Ending ending, string answer)
    {
        var popup = Popup;
        popup.Throws = ending == Ending.ThrowsWhileOpening;
        Ask();
        RunSeconds(0.5);
        if (ending is Ending.Answered or Ending.AnsweredTwice) popup.Say("yes");
        if (ending == Ending.AnsweredTwice) popup.Say("no");
        if (ending == Ending.CloseButton) popup.Owner.FindBelow("CloseButton")!.Get<Engine.UI.Widgets.Button>()!.Click();
        if (ending == Ending.SwitchedOff) m_slot.CloseAtOnce();
        if (ending == Ending.AllClosed) Hub.CloseAllPopups();
        if (ending == Ending.Destroyed) popup.Owner.Destroy();
        if (ending == Ending.ThrowsLater) popup.FailLater();
        RunSeconds(0.5);

        Assert.Equal([answer], m_answers);
        Assert.Equal(1, popup.Closings);
        Assert.False(Hub.IsAnyBlockingUIShown);
        Assert.False(UIInputBlocker.Instance.IsBlocked);
        Assert.Equal(ending >= Ending.ThrowsWhileOpening ? 1 : 0, TakeProblems().Length);
    }

    [Theory]
    [InlineData(true)]      // while it animates out
    [InlineData(false)]     // right after it was switched off
    public void Opened_again_at_once_it_stays_open_and_forgets_its_answer(bool isAnimating)
    {
        Ask();
        RunSeconds(0.5);
        Popup.Say("first");
        RunFrames(2);
        if (!isAnimating) m_slot.CloseAtOnce();
        Ask();
        RunSeconds(1);
        Assert.True(m_slot.IsShown);
        Assert.False(UIInputBlocker.Instance.IsBlocked);

        Popup.Close();
        RunSeconds(0.5);
        Assert.Equal(["first", "harmless"], m_answers);
        Assert.Equal(2, Popup.Closings);
    }

    [Fact]
    public void A_screen_is_built_when_it_is_first_shown_and_opens_in_front()
    {
        var other = new ScreenSlot("ui/Popup") { Blocks = false };
        m_slot.CloseAtOnce();
        Assert.Null(m_slot.Existing);

        m_slot.Show();
        other.Show();
        var built = m_slot.Existing!;
        m_slot.CloseAtOnce();
        Assert.False(Hub.IsAnyBlockingUIShown);
        m_slot.Show();
        Assert.Same(built, m_slot.Existing);
        Assert.True(built.SiblingIndex > other.Existing!.SiblingIndex);

        Hub.CloseAllPopups();
        Assert.Equal((false, true), (m_slot.IsShown, other.IsShown));
    }

    [Theory]
    [InlineData(true)]      // the first one makes way
    [InlineData(false)]     // it stays behind the second one
    public void The_picture_behind_keeps_its_brightness_when_a_second_popup_opens(bool firstCloses)
    {
        var second = new ScreenSlot("ui/Popup");
        m_slot.Show();
        RunSeconds(0.5);
        float darkness = Darkness();
        second.Show();
        if (firstCloses) m_slot.Close();
        for (int i = 0; i < 30; i++)
        {
            RunFrames(1);
            Assert.InRange(Darkness(), darkness - 0.03f, darkness + 0.001f);
        }

        float Darkness() => 1 - Hub.LayerRoot(ScreenLayer.Popups).GetAllBelow<Scrim>().Aggregate(1f, static (light, scrim) =>
        {
            var image = scrim.Owner.Get<Image>()!;
            return light * (1 - image.Color.A * image.RenderedAlpha * scrim.Owner.Parent!.Get<CanvasGroup>()!.Alpha);
        });
    }

    [Fact]
    public void The_level_button_does_not_peek_out_behind_popups()
    {
        var second = new ScreenSlot("ui/Popup");
        m_slot.Show();
        RunSeconds(0.5);
        Assert.Equal(0, Alpha());
        second.Show();
        m_slot.Close();
        RunSeconds(0.5);
        Assert.Equal(0, Alpha());
        second.Close();
        RunSeconds(0.5);
        Assert.Equal(1, Alpha());

        static float Alpha() => Hub.MainUI.GetBelow<FadeBehindPopups>()!.Get<CanvasGroup>()!.Alpha;
    }

    [Fact]
    public void Analytics_hears_when_a_screen_that_covers_the_game_comes_and_goes()
    {
        UIAnalyticsService.Instance.RegisterEventDataCustomizer(this);
        foreach (var slot in new[] { m_slot, new ScreenSlot("ui/Popup") { Blocks = false } })
        {
            slot.Show();
            slot.CloseAtOnce();
        }

        Assert.Equal(["show Popup", "hide Popup"], m_reports);
    }

    void IUIAnalyticsEventDataCustomizer.Customize(ref UIShowAnalyticsEvent evt) => m_reports.Add("show " + evt.ui_name);

    void IUIAnalyticsEventDataCustomizer.Customize(ref UIHideAnalyticsEvent evt) => m_reports.Add("hide " + evt.ui_name);

    void Ask() => Popup.AskAsync().ContinueWith(m_answers.Add);

    sealed class Question : Popup<string>
    {
        public bool Throws { get; set; }

        public int Closings { get; private set; }

        protected override string HarmlessAnswer => "harmless";

        public void Say(string answer) => Answer(answer);

        public void FailLater() => RunGuarded(static async () =>
        {
            await Promise.Yield();
            throw new InvalidOperationException("later");
        });

        protected override void OnOpen()
        {
            if (Throws) throw new InvalidOperationException("at once");
        }

        protected override void OnClosed() => Closings++;
    }
}
