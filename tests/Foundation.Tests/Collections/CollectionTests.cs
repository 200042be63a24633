using Foundation.Collections;

namespace Foundation.Tests.Collections;

public sealed class CollectionTests
{
    [Fact]
    public void A_priority_list_keeps_the_order_of_arrival_among_equals()
    {
        var list = new PriorityList<string>();
        foreach (var (item, priority) in new[] { ("a", 5L), ("b", 3), ("c", 5), ("d", -1), ("e", long.MaxValue), ("f", 5) })
            list.Add(item, priority);
        list.RemoveAt(0);
        Assert.Equal("bacfe", string.Concat(Enumerable.Range(0, list.Count).Select(i => list[i])));
    }
}
