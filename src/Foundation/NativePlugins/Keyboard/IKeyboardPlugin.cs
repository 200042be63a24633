namespace Foundation;

/// <summary>A phone's own keyboard with a line of text, drawn above the game.</summary>
public interface IKeyboardPlugin
{
    /// <param name="listener">Told on any thread.</param>
    void Initialize(IKeyboardListener listener);

    void Hide();
}
