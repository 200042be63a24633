using Core.UI;
using Engine.UI;

namespace Game.Tests.UI;

public sealed class ProgressBarTests : CanvasTest
{
    readonly SizeDeltaProgressBar m_bar;

    public ProgressBarTests()
    {
        m_bar = Place<SizeDeltaProgressBar>("ui/CountingBar");
        m_bar.SetMaxProgress(10);
    }

    string Label => TextOf(m_bar, "m_progressText");

    Rect Fill => m_bar.Owner.FindBelow("m_fillRectTransform")!.Get<Rect>()!;

    [Fact]
    public void The_label_counts_along_and_the_last_change_wins()
    {
        m_bar.SetProgress(0.2f, 2, animated: false);
        m_bar.SetProgress(0.5f, 5, animated: true);
        var seen = new List<string>();
        for (int i = 0; i < 40; i++, RunFrames(1)) seen.Add(Label);
        Assert.Equal(["2/10", "3/10", "4/10", "5/10"], seen.Distinct());

        m_bar.SetProgress(0.9f, 9, animated: true);
        RunFrames(3);
        m_bar.SetProgress(1, 10, animated: false);
        RunSeconds(1);
        Assert.Equal(("10/10", 474), (Label, Fill.SizeDelta.X));
    }

    [Fact]
    public void An_empty_fill_is_hidden_unless_the_completion_is_skipped()
    {
        m_bar.SetProgressNoCallback(0, animated: true).Forget();
        RunSeconds(1);
        Assert.True(Fill.Owner.ActiveSelf);

        m_bar.SetProgress(float.NaN, 0, animated: true);
        RunSeconds(1);
        Assert.False(Fill.Owner.ActiveSelf);
        Assert.Contains("NaN:True", Assert.Single(TakeProblems()));
    }
}
