using System.Numerics;
using Engine.Content;
using Engine.Drawing;
using Engine.Languages;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Fonts;
using Engine.UI.Layout;

namespace Engine.Tests.UI;

public sealed class TextTests : EngineTest
{
    readonly TextStyle m_style = new();
    readonly Text m_text;

    public TextTests()
    {
        App.ContentFolder = ShippedContent.Folder;
        DrawingModule.Connect();
        Canvases.Connect();
        m_style.Font = Assets.Load<Font>("fonts/Baloo2-ExtraBold");
        m_style.Fallback = Assets.Load<Font>("fonts/Nunito-Black");
        m_text = new SceneObject("text").Add<Text>();
        (m_text.Style, m_text.Size, m_text.Rect.Size) = (m_style, 50, new Vector2(400, 100));
    }

    [Fact]
    public void A_line_is_centred_on_the_height_of_its_capitals()
    {
        m_text.Value = "HEH";
        Assert.Equal(0, m_text.Bounds.Center.Y, 0.5f);
        Assert.Equal(0, m_text.Bounds.Center.X, 1f);
        Assert.Equal(m_style.Font.CapHeight * 50, m_text.Bounds.Height, 2.5f);

        float baseline = m_text.Characters[0].Baseline;
        m_text.Value = "Hgj";
        Assert.Equal(baseline, m_text.Characters[0].Baseline);
    }

    [Theory]
    [InlineData(Alignment.UpperLeft, -200, 1)]
    [InlineData(Alignment.MiddleRight, 200, 0)]
    [InlineData(Alignment.LowerCenter, 0, -1)]
    public void Alignment_moves_the_text_to_its_side(Alignment alignment, float x, int vertical)
    {
        m_text.Alignment = alignment;
        m_text.Value = "HIH";
        var bounds = m_text.Bounds;
        float side = x < 0 ? bounds.X : x > 0 ? bounds.Max.X : bounds.Center.X;
        Assert.Equal(x, side, 4f);
        Assert.Equal(vertical, MathF.Sign(MathF.Round(bounds.Center.Y)));
    }

    [Theory]
    [InlineData("one two three four five six", 2)]      // between words
    [InlineData("Supercalifragilisticexpialidocious", 2)] // within a word that is too long
    [InlineData("one\ntwo\nthree", 3)]
    [InlineData("", 0)]
    public void Long_lines_wrap(string value, int lines)
    {
        m_text.Wraps = true;
        m_text.Value = value;
        _ = m_text.Characters;
        Assert.Equal(lines, m_text.LineCount);
        Assert.True(m_text.Bounds.Width <= 400);
    }

    [Fact]
    public void Centred_lines_are_balanced_and_others_are_filled()
    {
        (m_text.Wraps, m_text.Value) = (true, "one one one one one");
        float balanced = m_text.Bounds.Width;
        Assert.Equal(2, m_text.LineCount);

        m_text.Alignment = Alignment.MiddleLeft;
        Assert.Equal(4 / 3f, m_text.Bounds.Width / balanced, 0.1f);
        Assert.Equal(2, m_text.LineCount);
    }

    [Fact]
    public void Lettering_shrinks_to_fit_but_never_grows_or_falls_below_its_smallest_size()
    {
        m_text.MinSize = 20;
        m_text.Value = "Hi";
        Assert.Equal((50f, true), (ShownSize(), m_text.Bounds.Width < 400));
        m_text.Value = "A label that has to shrink";
        Assert.InRange(ShownSize(), 20.1f, 49.9f);
        Assert.InRange(m_text.Bounds.Width, 380, 400);
        m_text.Value += " and this one has no hope of ever fitting into its box";
        Assert.Equal(20, ShownSize());

        m_text.Wraps = true;
        Assert.InRange(ShownSize(), 20.1f, 49.9f);
        Assert.InRange(m_text.Bounds.Height, 50, 100);
    }

    [Fact]
    public void Letters_without_room_give_way_to_dots()
    {
        m_text.Overflow = TextOverflow.Ellipsis;
        m_text.Value = "A label that is far too long for its box";
        var characters = m_text.Characters;
        Assert.Equal('\u2026', characters[^1].CodePoint);
        Assert.InRange(m_text.Bounds.Width, 330, 400);
        m_text.Value = "Short";
        Assert.Equal('t', m_text.Characters[^1].CodePoint);
    }

    [Fact]
    public void Tags_change_size_colour_and_spacing()
    {
        m_text.Value = "a<size=200%>a</size><#FF0000>b</color><mspace=1em>ii</mspace> 1 < 2 <nonsense>";
        var c = m_text.Characters;
        Assert.Equal(c[0].Area.Height * 2, c[1].Area.Height, 0.01f);
        Assert.Equal(new Color(1, 0, 0).ToRgba32(), c[2].Colors[0]);
        Assert.Equal(50, c[4].Area.X - c[3].Area.X, 0.01f);
        Assert.Equal(" 1 < 2 <nonsense>", string.Concat(c[5..].ToArray().Select(x => (char)x.CodePoint)));

        m_text.HasMarkup = false;
        Assert.Equal('<', m_text.Characters[1].CodePoint);
    }

    [Fact]
    public void A_missing_letter_sets_the_whole_text_in_the_other_font()
    {
        m_text.Value = "Hi";
        float width = m_text.Characters[0].Area.Width;
        m_text.Value = "HЖ";
        Assert.NotEqual(width, m_text.Characters[0].Area.Width);
        Assert.Equal(m_style.Fallback!['H'].Ink.Width * 50, m_text.Characters[0].Area.Width, 0.01f);
    }

    [Fact]
    public void Letters_that_no_font_has_share_one_box()
    {
        m_text.Value = "中文é";
        var c = m_text.Characters;
        Assert.True(m_style.Fallback![c[0].CodePoint].IsVisible);
        Assert.Equal(m_style.Fallback[c[0].CodePoint], m_style.Fallback[c[1].CodePoint]);
        Assert.NotEqual(m_style.Fallback[c[0].CodePoint], m_style.Fallback[c[2].CodePoint]);
    }

    [Fact]
    public void Effects_move_characters_after_each_rebuild_until_the_next_one()
    {
        int rebuilt = 0;
        Text.Rebuilt += text =>
        {
            rebuilt++;
            text.Characters[0].Vertices[0].Y += 10;
            text.ApplyVertices();
        };
        m_text.Value = "Hi";
        Assert.True(m_text.HasPendingChanges);
        RunFrames(1);
        Assert.Equal((1, false), (rebuilt, m_text.HasPendingChanges));
        Assert.Equal(m_text.Characters[0].Area.Y + 10, m_text.Characters[0].Vertices[0].Y);

        m_text.Value = "Hi";
        RunFrames(1);
        Assert.Equal(1, rebuilt);
        m_text.Rebuild();
        Assert.Equal(2, rebuilt);
    }

    [Fact]
    public void Texts_speak_the_players_language()
    {
        Assert.True(Localization.Initialize());
        Localization.Select(Localization.FindLocale("en")!);
        Canvases.Connect();
        m_text.Value = "@common.continue";
        var header = new SceneObject("header").Add<Text>();
        var localized = header.Owner.Add<LocalizedText>();
        localized.Key = "common.level_header";
        localized.SetVariable("n", 24);
        var english = (m_text.Value, header.Value);
        Assert.Equal((Localization.Get("UI", "common.continue"), true), (m_text.Value, header.Value.Contains("24")));

        Localization.Select(Localization.FindLocale("tr")!);
        Assert.NotEqual(english.Item1, m_text.Value);
        Assert.NotEqual(english.Item2, header.Value);
        Assert.True(m_text.HasPendingChanges);

        m_text.HasMarkup = false;
        Assert.Equal("@common.continue", m_text.Value);
    }

    [Fact]
    public void A_layout_makes_room_for_the_text_in_another_language()
    {
        Assert.True(Localization.Initialize());
        Localization.Select(Localization.FindLocale("en")!);
        var row = new SceneObject("row").Add<HorizontalLayout>();
        (row.ControlWidth, Rect.Of(row.Owner)!.Width) = (true, 2000);
        m_text.Owner.SetParent(row.Owner);
        m_text.Value = "@common.continue";
        RunFrames(1);
        float english = m_text.Rect.Width;
        Localization.Select(Localization.FindLocale("tr")!);
        RunFrames(1);
        Assert.NotEqual(english, m_text.Rect.Width);
        Assert.Equal(m_text.PreferredWidth, m_text.Rect.Width);
    }

    [Fact]
    public void The_baked_glyphs_are_those_of_the_fonts()
    {
        foreach (string path in new[] { "fonts/Baloo2-ExtraBold", "fonts/Nunito-Black", "fonts/Nunito-ExtraBold" })
        {
            var font = Assets.Load<Font>(path);
            var (glyph, _) = new GlyphPainter(ContentFiles.ReadBytes(path + ".ttf")).Paint('g');
            Assert.Equal(glyph with { PageArea = font['g'].PageArea }, font['g']);
            Assert.Contains('g', BakedGlyphs.Find(path)!.CodePoints);
        }
    }

    float ShownSize()
    {
        _ = m_text.Characters;
        return m_text.ShownSize;
    }
}
