using Core.UI;

namespace Core.LiveOps;

/// <summary>
/// Base of the popups that hand over rewards. However a showing ends, its feature is told once. One that is hidden before
/// the claim pays nothing: the rewards stay owed.
/// </summary>
public abstract class ResultsPopup : Popup
{
    /// <summary>Null while the popup is closed.</summary>
    public ResultsShowing? Results { get; private set; }

    /// <summary>An earlier showing is ended first.</summary>
    public void Show(ResultsShowing results)
    {
        CloseAtOnce();
        Results = results;
        Open();
    }

    protected sealed override void OnOpen()
    {
        if (Results != null) OnOpen(Results);
    }

    protected abstract void OnOpen(ResultsShowing results);

    protected sealed override void OnClosed()
    {
        var results = Results;
        Results = null;
        try { OnResultsClosed(); }
        finally { results?.Closed(); }
    }

    /// <summary>Override to clean up after a showing.</summary>
    protected virtual void OnResultsClosed() { }
}
