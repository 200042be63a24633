using Engine.Input;
using Foundation.PlayerLoopCustomization;
using Foundation.Timing;

namespace Foundation;

/// <summary>
/// The game's side of the keyboard: passes on what the player types, on the main thread, and hides it on a tap elsewhere.
/// </summary>
public sealed class KeyboardClient(IKeyboardPlugin plugin) : IKeyboardListener, IAfterUpdateSubscriber
{
    /// <summary>The tap that opens the keyboard must not close it.</summary>
    const float OpeningSeconds = 0.25f;

    public event Action<float>? KeyboardHeightChanged;

    /// <summary>The text, and where the caret or the selection begins and ends.</summary>
    public event Action<string, int, int>? TextChanged;

    public event Action<string>? TextSubmitted;

    public bool Visible { get; private set; }

    public float ShowTime { get; private set; }

    public bool DismissOnClickOutside { get; set; }

    /// <summary>Asks for the keyboard, which is <see cref="Visible"/> once the phone has told its height.</summary>
    public void Show(
        string text,
        KeyboardType type = KeyboardType.Default,
        KeyboardReturnKeyType returnKey = KeyboardReturnKeyType.Default) =>
        plugin.Show(text, type, returnKey);

    public void Hide()
    {
        Visible = false;
        plugin.Hide();
    }

    public void OnAfterUpdate()
    {
        if (DismissOnClickOutside && Visible && TimeUtility.Time - ShowTime > OpeningSeconds && WasTapped()) Hide();
    }

    void IKeyboardListener.OnKeyboardHeightChanged(float height) => ThreadUtility.RunOnMainThread(() =>
    {
        if (height > 0 && !Visible) ShowTime = TimeUtility.Time;
        Visible = height > 0;
        KeyboardHeightChanged?.Invoke(height);
    });

    void IKeyboardListener.OnTextChanged(string text, int caretStart, int caretEnd) =>
        ThreadUtility.RunOnMainThread(() => TextChanged?.Invoke(text, caretStart, caretEnd));

    void IKeyboardListener.OnSubmitText(string text) => ThreadUtility.RunOnMainThread(() => TextSubmitted?.Invoke(text));

    static bool WasTapped()
    {
        foreach (var touch in PlayerInput.Touches)
        {
            if (touch.Phase == TouchPhase.Began) return true;
        }

        return false;
    }
}
