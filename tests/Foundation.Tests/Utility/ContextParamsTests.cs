namespace Foundation.Tests.Utility;

public sealed class ContextParamsTests
{
    [Fact]
    public void Joining_keeps_objects_and_raw_data_but_takes_the_new_numbers()
    {
        var held = new ContextParams("held") { IntValue = 5, FloatValue = 1 };
        held.SetRawData(7L);
        var given = new ContextParams("given", "second") { FloatValue = 2 };
        given.SetRawData((1, 2, 3));
        given.SetInternalRawData(9);

        var joined = held.Join(given);
        Assert.Equal(("held", "second"), (joined.Context1, joined.Context2));
        Assert.Equal((0, 2), (joined.IntValue, joined.FloatValue));
        Assert.Equal((7, 0, 0), joined.GetRawData<(int, int, int)>());
        Assert.Equal(9, joined.GetInternalRawData<int>());
        Assert.False(held.HasInternalRawData);
    }

    [Fact]
    public void A_value_larger_than_its_room_is_refused()
    {
        var bag = new ContextParams();
        Assert.Throws<ArgumentOutOfRangeException>(() => bag.SetInternalRawData((1m, 2m, 3m, 4m, 5m)));
        Assert.False(bag.HasInternalRawData);
    }
}
