using Engine.Objects;
using Engine.UI.Widgets;

namespace Foundation.Tests;

public sealed class UIAnalyticsTests : AnalyticsTest, IUIAnalyticsEventDataCustomizer
{
    [Fact]
    public void Screens_are_reported_with_what_features_add()
    {
        var events = StartAnalytics();
        var service = new UIAnalyticsService();
        service.RegisterEventDataCustomizer(new BrokenCustomizer());
        service.RegisterEventDataCustomizer(this);
        service.ReportShown("shop");
        service.ReportHidden("shop");

        Assert.Equal(["ui_show", "ui_hide"], events.Select(evt => evt.event_name));
        Assert.Contains("\"ui_name\":\"shop\",\"trigger\":\"tap\",\"is_editor\":0", Write(events[0]));
        Assert.Equal(2, TakeProblems().Length);
    }

    [Fact]
    public void A_click_is_reported_by_the_name_of_the_button()
    {
        var events = StartAnalytics();
        TalvenAnalytics.AddOnBeforeSendEventListener("kept", static evt => evt.DisposeOnSend = false);
        var button = new SceneObject("button").Add<Button>();
        button.Owner.Add<ButtonClickAnalyticsEventDispatcher>();
        button.Click();
        Assert.Equal("button_clicked", Assert.Single(events).event_name);
        Assert.Contains("\"button_name\":\"button\"", Write(events[0]));
    }

    void IUIAnalyticsEventDataCustomizer.Customize(ref UIShowAnalyticsEvent evt) =>
        (evt.trigger, evt.DisposeOnSend) = ("tap", false);

    void IUIAnalyticsEventDataCustomizer.Customize(ref UIHideAnalyticsEvent evt) { }

    sealed class BrokenCustomizer : IUIAnalyticsEventDataCustomizer
    {
        public void Customize(ref UIShowAnalyticsEvent evt) => throw new InvalidOperationException("no");

        public void Customize(ref UIHideAnalyticsEvent evt) => throw new InvalidOperationException("no");
    }
}
