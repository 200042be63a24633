using Engine.UI;

namespace Foundation.UIComponents;

/// <summary>Wraps a list's controller: an exception is logged with the name of the call, and the list keeps working.</summary>
sealed class GuardedController(ILazyScrollRectController controller, LazyScrollRect list)
{
    /// <summary>For a row whose height can't be found out.</summary>
    const double FallbackHeight = 100;

    public int GetItemCount()
    {
        try { return controller.GetItemCount(); }
        catch (Exception exception)
        {
            Report(nameof(GetItemCount), exception);
            return 0;
        }
    }

    public double GetItemHeight(int index, Rect container)
    {
        try { return controller.GetItemHeight(index, container); }
        catch (Exception exception)
        {
            Report($"{nameof(GetItemHeight)} for item {index}", exception);
            return FallbackHeight;
        }
    }

    /// <summary>Null if the controller gives no view. It is asked again when the list has moved.</summary>
    public LazyVisibleItem? OnItemVisible(int index)
    {
        object? view = null;
        Rect? rect = null;
        try { controller.OnItemVisible(index, out view, out rect); }
        catch (Exception exception) { Report($"{nameof(OnItemVisible)} for item {index}", exception); }
        if (view != null && rect != null) return new LazyVisibleItem(index, view, rect);
        Log.Exception(new InvalidOperationException($"[LazyScrollRect] Controller returned a null view for item {index}."), list);
        return null;
    }

    public void OnItemInvisible(int index, object view)
    {
        try { controller.OnItemInvisible(index, view); }
        catch (Exception exception) { Report($"{nameof(OnItemInvisible)} for item {index}", exception); }
    }

    public void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex)
    {
        try { controller.OnVisibleItemIndexChanged(view, oldIndex, newIndex); }
        catch (Exception exception) { Report($"{nameof(OnVisibleItemIndexChanged)} for item {newIndex}", exception); }
    }

    void Report(string call, Exception exception) =>
        Log.Exception(new InvalidOperationException($"Error invoking {call}", exception), list);
}
