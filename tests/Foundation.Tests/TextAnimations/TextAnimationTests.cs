using Engine.Maths;
using Engine.Objects;
using Engine.UI;
using Foundation.TextAnimations;

namespace Foundation.Tests.TextAnimations;

public sealed class TextAnimationTests : TextTest
{
    readonly TextAnimationPreset m_preset = DataAsset.Create<TextAnimationPreset>();
    readonly Text m_text;
    readonly TextAnimation m_animation;

    public TextAnimationTests()
    {
        m_text = AddText("H HH");
        (m_preset.CharDuration, m_preset.DelayPerChar) = (4 * Frame, 2 * Frame);
        m_text.Owner.SetActive(false);
        m_animation = m_text.Owner.Add<TextAnimation>();
        m_animation.Texts.Add(m_text);
        m_animation.Preset = m_preset;
        m_animation.OnCompleted.Add(() => Notes.Add("completed"));
    }

    /// <summary>The letters, which are all of the same kind; the space isn't one of them.</summary>
    TextCharacter[] Letters => [.. m_text.Characters.ToArray().Where(static c => c.IsVisible)];

    [Fact]
    public void Letters_grow_one_after_the_other()
    {
        m_text.Owner.SetActive(true);
        RunFrames(3);
        Assert.Equal([0.75f, 0.25f, 0], Letters.Select(static l => MathF.Round(Height(l) / l.Area.Height, 2)));
        m_text.Value = "HHH";
        RunFrames(1);
        Assert.Equal([1, 0.5f, 0], Letters.Select(static l => MathF.Round(Height(l) / l.Area.Height, 2)));
        RunFrames(4);
        Assert.Empty(Notes);
        RunFrames(2);
        Assert.Equal(["completed"], Notes);
        Assert.All(Letters, static l => Assert.Equal(l.Area.Height, Height(l), 0.01f));
    }

    [Fact]
    public void A_loop_rests_between_its_rounds()
    {
        (m_animation.IsLooping, m_animation.LoopCycleDelay, m_animation.Delay) = (true, 4 * Frame, Frame);
        m_text.Owner.SetActive(true);
        RunFrames(10);
        Assert.Equal(1, Height(Letters[2]) / Letters[2].Area.Height, 0.01f);
        RunFrames(6);
        Assert.Equal([0.75f, 0.25f, 0], Letters.Select(static l => MathF.Round(Height(l) / l.Area.Height, 2)));
        Assert.Empty(Notes);
    }

    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(0, 2, 0)]
    [InlineData(2, 1, 0.5f)]  // half as wide as the arc is made for: only its middle
    public void A_text_stands_on_an_arc(float timesAsWide, float weight, float startOfArc)
    {
        m_preset.PositionYOverText = Curve.Straight((0, 0), (0.5f, 40), (1, 0));
        m_preset.ScaleCurve = Curve.Constant(1);
        m_preset.RotateAlongArc = true;
        m_animation.Weight = weight;
        m_text.Value = "HHH";
        var areas = Letters;
        m_preset.ArcReferenceWidth = timesAsWide * (areas[2].Area.Max.X - areas[0].Area.X);
        m_text.Owner.SetActive(true);

        var lifts = Letters.Select(static l => (l.Vertices[0].Y + l.Vertices[2].Y) / 2 - l.Area.Center.Y).ToArray();
        Assert.Equal(40 * weight, lifts[1], 0.1f);
        Assert.InRange(lifts[0], 40 * weight * startOfArc, 39 * weight);
        Assert.Equal(lifts[0], lifts[2], 0.1f);
        Assert.True(Letters[0].Vertices[3].Y > Letters[0].Vertices[0].Y && Letters[2].Vertices[3].Y < Letters[2].Vertices[0].Y);
    }

    static float Height(TextCharacter letter) => letter.Vertices[1].Y - letter.Vertices[0].Y;
}
