using Engine.UI.Widgets;

namespace Engine.Tests.UI.Widgets;

/// <summary>Texts are written with "|" for the caret and "_" for the other end of the selection.</summary>
public sealed class TextEditorTests
{
    [Theory]
    [InlineData("ab|c", "x", "abx|c")]
    [InlineData("a_bc|d", "x", "ax|d")]
    [InlineData("|", "1ä2", "12|")]          // refused characters leave no trace
    [InlineData("abcdefg|", "hijk", "abcdefgh|")] // no longer than 8
    [InlineData("abcd_efgh|", "12345", "abcd1234|")]
    [InlineData("|", "a\r\nb\tc", "a b c|")] // one line
    [InlineData("a_b|", "ä", "a_b|")]        // nothing typed, nothing replaced
    public void Typed_and_pasted_text_obeys_the_rules(string before, string typed, string after)
    {
        var editor = Create(before);
        (editor.MaxLength, editor.Accepts) = (8, char.IsAscii);
        editor.Insert(typed);
        Assert.Equal(after, Describe(editor));
    }

    [Fact]
    public void What_looks_like_one_character_is_one()
    {
        var editor = new TextEditor { MaxLength = 6 };
        editor.Insert("a👍🏽👍🏽");
        Assert.Equal("a👍🏽", editor.Text);
        editor.Move(-1);
        Assert.Equal(1, editor.Caret);
        editor.Delete(1);
        Assert.Equal("a", editor.Text);
    }

    [Theory]
    [InlineData("one two| three", "left", "one tw|o three")]
    [InlineData("one two| three", "word left", "one |two three")]
    [InlineData("one two| three", "word right", "one two |three")]
    [InlineData("one two| three", "select word left", "one |two_ three")]
    [InlineData("one _two| three", "left", "one |two three")]
    [InlineData("one _two| three", "right", "one two| three")]
    [InlineData("one two| three", "back", "one tw| three")]
    [InlineData("one two| three", "back word", "one | three")]
    [InlineData("one _two| three", "delete", "one | three")]
    [InlineData("|one", "back", "|one")]
    [InlineData("one|", "delete", "one|")]
    public void Keys_move_and_delete(string before, string keys, string after)
    {
        var editor = Create(before);
        bool isWord = keys.Contains("word"), select = keys.Contains("select");
        if (keys.Contains("back")) editor.Delete(-1, isWord);
        else if (keys.Contains("delete")) editor.Delete(1, isWord);
        else editor.Move(keys.Contains("left") ? -1 : 1, isWord, select);
        Assert.Equal(after, Describe(editor));
    }

    static TextEditor Create(string text)
    {
        var editor = new TextEditor { Text = text.Replace("|", "").Replace("_", "") };
        int anchor = text.IndexOf('_'), caret = text.IndexOf('|');
        if (anchor >= 0) editor.MoveTo(anchor < caret ? anchor : anchor - 1);
        editor.MoveTo(anchor >= 0 && anchor < caret ? caret - 1 : caret, select: anchor >= 0);
        return editor;
    }

    static string Describe(TextEditor editor)
    {
        string text = editor.Text.Insert(editor.Caret, "|");
        return editor.HasSelection ? text.Insert(editor.Anchor < editor.Caret ? editor.Anchor : editor.Anchor + 1, "_") : text;
    }
}
