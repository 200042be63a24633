using Engine.Content;
using Engine.Device;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Fonts;
using Engine.UI.Layout;
using Engine.UI.Widgets;

namespace Engine.Tests.UI.Widgets;

public sealed class TextInputTests : UiTest
{
    readonly TextInput m_input;
    readonly Text m_label;

    public TextInputTests()
    {
        App.ContentFolder = ShippedContent.Folder;
        DrawingModule.Connect();

        var field = Patch("field", 0, 0, 400, 100);
        m_label = Box("label", 0, 0, 400, 100, field).Add<Text>();
        m_label.Style = new TextStyle { Font = Assets.Load<Font>("fonts/Nunito-ExtraBold"), Size = 50 };
        m_label.Alignment = Alignment.MiddleLeft;
        m_input = field.Add<TextInput>();
        m_input.Label = m_label;
        m_input.Placeholder = Box("placeholder", 0, 0, 400, 100, field);
        Clipboard.Current.Text = "";
    }

    [Fact]
    public void What_is_typed_arrives_in_order_while_the_field_has_the_keys()
    {
        var heard = new List<string>();
        m_input.Changed.Add(heard.Add);
        Type("lost");
        Tap(200, 50);
        PlayerInput.Report(new InputEvent(InputKind.Text, Text: "ab"));
        PlayerInput.Report(new InputEvent(InputKind.KeyDown, Key: Key.Backspace));
        Type("c");
        Assert.Equal(("ac", "ac"), (m_input.Text, m_label.Value));
        Assert.False(m_input.Placeholder!.IsActive);
        Tap(200, 500);
        Type("lost");
        Assert.Equal(["ac"], heard);
        Assert.False(m_input.IsFocused);
    }

    [Fact]
    public void Enter_submits_and_escape_takes_back()
    {
        string submitted = "";
        m_input.Submitted.Add(text => submitted = text);
        m_input.Focus();
        Type("one");
        Hit(Key.Enter);
        Assert.Equal(("one", false), (submitted, m_input.IsFocused));

        m_input.Focus();
        Type(" two");
        Hit(Key.Escape);
        Assert.Equal(("one", false), (m_input.Text, m_input.IsFocused));
    }

    [Fact]
    public void The_clipboard_obeys_the_filter()
    {
        m_input.Accepts = char.IsLetter;
        Clipboard.Current.Text = "a1b2c3";
        m_input.Focus();
        Hit(Key.V, Key.Control);
        PlayerInput.Report(new InputEvent(InputKind.KeyDown, Key: Key.Alt));
        Hit(Key.A, Key.Control); // which writes a letter on a Polish keyboard
        PlayerInput.Report(new InputEvent(InputKind.KeyUp, Key: Key.Alt));
        Hit(Key.X, Key.Control);
        Assert.Equal("abc", m_input.Text);
        Hit(Key.A, Key.Control);
        Hit(Key.X, Key.Control);
        Assert.Equal(("", "abc"), (m_input.Text, Clipboard.Current.Text));
    }

    [Fact]
    public void The_mouse_sets_the_caret_and_selects()
    {
        m_input.Text = "👍 two";
        float end = m_label.PreferredWidth;
        m_input.Text += " WWW";
        Press(0, 50);
        MoveTo(end, 50);
        Release(end, 50);
        Type("x");
        Assert.Equal("x WWW", m_input.Text);
        Tap(390, 50);
        Type("!");
        Assert.Equal("x WWW!", m_input.Text);
    }

    [Fact]
    public void A_double_click_selects_a_word_and_a_triple_click_everything()
    {
        m_input.Text = "Zoe Smith";
        Tap(30, 50);
        Tap(30, 50);
        Type("Anna");
        Assert.Equal("Anna Smith", m_input.Text);
        RunFrames(1, seconds: 1);
        for (int i = 0; i < 3; i++) Tap(30, 50);
        Type("Jo");
        Assert.Equal("Jo", m_input.Text);
    }

    [Fact]
    public void A_long_text_moves_so_that_the_caret_is_seen()
    {
        m_input.Focus();
        Type("a text that is much longer than its field");
        var caret = m_label.Owner.FindBelow("Caret")!;
        Assert.InRange(caret.Position.X, 380, 400);
        Hit(Key.Home);
        Assert.Equal(0, caret.Position.X, 5f);
        Hit(Key.End);
        Hit(Key.Enter);
        Assert.Equal(200, m_label.Rect.AnchoredPosition.X); // read from its start again
    }

    [Fact]
    public void Lines_can_be_walked()
    {
        m_input.IsMultiLine = true;
        m_input.Focus();
        Type("one");
        Hit(Key.Enter);
        Hit(Key.Enter);
        Type("three");
        Hit(Key.Up);
        Type("two");
        Hit(Key.Up);
        Type("!");
        Hit(Key.Down);
        Hit(Key.Home);
        Type("-");
        Assert.Equal("one!\n-two\nthree", m_input.Text);
    }

    [Fact]
    public void What_is_being_composed_is_shown_but_not_yet_written()
    {
        m_input.Text = "ab";
        m_input.Focus();
        Hit(Key.Left);
        PlayerInput.Report(new InputEvent(InputKind.Composition, Text: "ni"));
        RunFrames(1);
        Hit(Key.Backspace); // meant for the input method
        Assert.Equal(("ab", "anib"), (m_input.Text, m_label.Value));
        Type("é");
        Assert.Equal(("aéb", "aéb"), (m_input.Text, m_label.Value));
    }

    [Fact]
    public void A_field_that_is_switched_off_lets_the_keys_go()
    {
        m_input.Focus();
        m_input.Interactable = false;
        Type("x");
        Assert.Equal(("", false), (m_input.Text, m_input.IsFocused));
        m_input.Focus();
        Assert.False(m_input.IsFocused);

        m_input.Interactable = true;
        m_input.Focus();
        m_input.Owner.SetActive(false);
        Assert.False(m_input.IsFocused);
        Assert.True(TextInput.Focused == null);
    }

    static void Type(string text)
    {
        PlayerInput.Report(new InputEvent(InputKind.Text, Text: text));
        RunFrames(1);
    }

    /// <summary>At once, as a program does that pastes for the player.</summary>
    static void Hit(Key key, Key with)
    {
        PlayerInput.Report(new InputEvent(InputKind.KeyDown, Key: with));
        PlayerInput.Report(new InputEvent(InputKind.KeyDown, Key: key));
        PlayerInput.Report(new InputEvent(InputKind.KeyUp, Key: key));
        PlayerInput.Report(new InputEvent(InputKind.KeyUp, Key: with));
        RunFrames(1);
    }
}
