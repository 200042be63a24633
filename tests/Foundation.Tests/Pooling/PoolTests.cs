namespace Foundation.Tests.Pooling;

public sealed class PoolTests
{
    [Fact]
    public void A_pool_grows_by_a_quarter_and_shrinks_to_what_is_in_use()
    {
        using var pool = new Pool<List<int>>(null, 40);
        Assert.Equal("?<List`1>?", pool.Name);
        var items = Enumerable.Range(0, 40).Select(_ => pool.Get()).ToList();
        Assert.Equal(40, pool.TotalCount);
        items.Add(pool.Get());
        Assert.Equal((50, 41), (pool.TotalCount, pool.InUseCount));

        pool.Release(items[0]);
        Assert.Same(items[0], pool.Get());
        Assert.Equal(9, pool.Truncate());
        Assert.Equal((41, 41), (pool.TotalCount, pool.CurrentCapacity));
        foreach (var item in items) pool.Release(item);
        Assert.Equal(0, pool.InUseCount);
    }

    [Fact]
    public void What_can_not_be_returned_is_refused()
    {
        using var pool = new Pool<List<int>>("Lists", 2);
        List<int> item;
        using (pool.GetDisposable(out item)) { }
        Assert.Contains("already contains item.", Assert.Throws<InvalidOperationException>(() => pool.Release(item)).Message);
        Assert.StartsWith(
            "Item does not belong to Pool<", Assert.Throws<InvalidOperationException>(() => pool.Release([])).Message);
        pool.TryRelease(item);
        pool.TryRelease([]);
        pool.TryRelease(null);
        Assert.Equal((2, 0), (pool.TotalCount, pool.InUseCount));
        Assert.Contains("List`1 (Lists): 0/2\n", Pool.GetSummary().ToString());
    }
}
