namespace Foundation;

public interface IKeyboardListener
{
    /// <param name="height">0 once it is gone.</param>
    void OnKeyboardHeightChanged(float height);

    void OnTextChanged(string text, int caretStart, int caretEnd);

    void OnSubmitText(string text);
}
