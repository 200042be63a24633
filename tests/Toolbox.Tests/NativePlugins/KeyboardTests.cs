/*
 * Tests the keyboard client with the test class itself as the native plugin, which keeps the
 * listener it is given, notes Show calls and counts Hide calls. Reports made to the listener on
 * another thread reach the client's events in a later frame on the main thread. Start has to run
 * first in a test, as it sets up input, services and the plugin.
 */
using Engine.Input;
using Engine.Loop;

namespace Toolbox.Tests;

public sealed class KeyboardTests : AnalyticsTest, IKeyboardPlugin
{
    readonly List<string> m_typed = [];
    IKeyboardListener m_listener = null!;
    int m_hidden;

    [Fact]
    public void What_is_typed_arrives_on_the_main_thread_and_a_later_tap_hides_the_keyboard()
    {
        Start();
        Keyboard.Client!.TextChanged += (text, start, end) => m_typed.Add($"{text} {start} {end} {MainThread.IsCurrent}");
        Keyboard.Client.Show("h", KeyboardType.Email);
        Assert.False(Keyboard.Client.Visible);
        var plugin = new Thread(() =>
        {
            m_listener.OnKeyboardHeightChanged(300);
            m_listener.OnTextChanged("hi", 2, 2);
        });
        // Join makes sure that both reports were made before the check, so the single entry is the
        // Show call and the text is still waiting for a frame.
        plugin.Start();
        plugin.Join();
        Assert.Single(m_typed);
        RunFrames(1);
        Assert.Equal(["h Email Default", "hi 2 2 True"], m_typed);

        // A tap this soon after the keyboard appeared leaves it open. The same tap 20 frames later
        // hides it.
        Tap();
        Assert.True(Keyboard.Client.Visible);
        RunFrames(20);
        Tap();
        Assert.False(Keyboard.Client.Visible);
        Assert.Equal(1, m_hidden);
    }

    [Fact]
    public void A_late_hiding_gives_way_to_one_in_between()
    {
        Start();
        Keyboard.HideDelayedAsync().Forget();
        RunFrames(5);
        Assert.Equal(1, m_hidden);
        // The direct Hide raises the count to 2. The pending one must then do nothing, or the
        // count would be 3.
        Keyboard.HideDelayedAsync().Forget();
        Keyboard.Hide();
        RunFrames(5);
        Assert.Equal(2, m_hidden);
    }

    void IKeyboardPlugin.Initialize(IKeyboardListener listener) => m_listener = listener;

    void IKeyboardPlugin.Show(string text, KeyboardType type, KeyboardReturnKeyType returnKey) =>
        m_typed.Add($"{text} {type} {returnKey}");

    void IKeyboardPlugin.Hide() => m_hidden++;

    void Start()
    {
        MainThread.Claim();
        PlayerInput.Connect();
        var services = new SceneObject("services");
        // Inactive until the list is filled, so that the loader finds the helper service when it
        // is activated.
        services.SetActive(false);
        services.Add<ServiceLoader>().Managers.Add(new MainThreadHelperService());
        services.SetActive(true);
        RunFrames(8);
        // The plugin has to be in place before Initialize, which hands it the listener.
        NativePlugins.Keyboard = this;
        Keyboard.Initialize();
        Keyboard.Client!.DismissOnClickOutside = true;
    }

    void Tap()
    {
        PlayerInput.Report(new InputEvent(InputKind.TouchBegan));
        RunFrames(1);
        PlayerInput.Report(new InputEvent(InputKind.TouchEnded));
        RunFrames(2);
    }
}
