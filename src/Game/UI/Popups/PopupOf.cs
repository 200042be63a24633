namespace Core.UI;

/// <summary>A popup that returns an answer. Closed without one, it returns <see cref="HarmlessAnswer"/>.</summary>
public abstract class Popup<TAnswer> : Popup
{
    (int Showing, TAnswer Value)? m_answer;

    /// <summary>The default answer, which spends and loses nothing, such as "no".</summary>
    protected abstract TAnswer HarmlessAnswer { get; }

    /// <summary>Opens it and gives the answer when it is gone.</summary>
    public async Promise<TAnswer> AskAsync()
    {
        var answer = HarmlessAnswer;
        await ShowAsync(() =>
        {
            if (m_answer is { } given && given.Showing == Showing) answer = given.Value;
        });
        return answer;
    }

    /// <summary>Closes the popup. The first answer of a showing holds.</summary>
    protected void Answer(TAnswer answer)
    {
        if (!IsOpen || IsClosing) return;
        m_answer = (Showing, answer);
        Close();
    }
}
