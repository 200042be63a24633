using Foundation.Collections;

namespace Toolbox.Tests.Collections;

public sealed class ListTests : RuntimeTest
{
    [Fact]
    public void A_pooled_list_grows_and_gives_its_array_back_once()
    {
        var list = new ArrayPoolList<string>(0);
        for (int i = 0; i < 40; i++) list.Insert(0, $"{i}");
        Assert.Equal(40, list.Count);
        Assert.True(list.Remove("20"));
        Assert.False(list.Remove("20"));
        list.Insert(1, "x");
        Assert.Equal(["39", "x", "38"], list.AsSpan()[..3]);
        Assert.Throws<ArgumentOutOfRangeException>(() => list.Insert(41, ""));
        Assert.ThrowsAny<ArgumentException>(() => list.RemoveAt(40));
        list.AddRange(Enumerable.Repeat("y", 100).ToArray());
        Assert.Equal((140, "y", "0"), (list.Count, list[139], list[39]));

        list.Dispose();
        list.Dispose();
        Assert.Equal((false, 0, -1), (list.IsCreated, list.Count, list.IndexOf("x")));
    }

    [Fact]
    public void Records_of_a_list_by_reference_change_in_place()
    {
        var list = new RefList<(int X, int Y)>(0);
        list.Add((1, 2)).Y = 5;
        list.Add((3, 4));
        list[1].X = 7;
        Assert.Equal([(1, 5), (7, 4)], list.AsSpan());
        list.Clear();
        Assert.Equal("Index 0 is out of range. Count: 0", Assert.Throws<IndexOutOfRangeException>(() => list[0]).Message);
    }

    [Fact]
    public void The_last_item_takes_the_place_of_one_that_is_swapped_out()
    {
        List<string> list = ["a", "b", "c", "d"];
        list.RemoveAtSwapBack(0);
        Assert.Equal("b", list.GetAndRemoveAt(1));
        list.RemoveAtSwapBack(1);
        Assert.Equal(["d"], list);
    }
}
