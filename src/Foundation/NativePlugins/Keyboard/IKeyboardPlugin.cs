namespace Foundation;

/// <summary>A phone's native on-screen keyboard with its text field, drawn above the game.</summary>
public interface IKeyboardPlugin
{
    /// <param name="listener">Called on any thread.</param>
    void Initialize(IKeyboardListener listener);

    /// <param name="text">The line as it is so far.</param>
    /// <param name="type">The keys that it takes.</param>
    /// <param name="returnKey">What the player can do with it.</param>
    void Show(string text, KeyboardType type, KeyboardReturnKeyType returnKey);

    void Hide();
}
