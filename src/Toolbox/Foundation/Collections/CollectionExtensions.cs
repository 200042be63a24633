namespace Foundation.Collections;

public static class CollectionExtensions
{
    public static T GetAndRemoveAt<T>(this IList<T> source, int index)
    {
        var item = source[index];
        source.RemoveAt(index);
        return item;
    }

    /// <summary>Quick, since the last item takes the place of the removed one.</summary>
    public static void RemoveAtSwapBack<T>(this IList<T> source, int index)
    {
        int last = source.Count - 1;
        source[index] = source[last];
        source.RemoveAt(last);
    }
}
