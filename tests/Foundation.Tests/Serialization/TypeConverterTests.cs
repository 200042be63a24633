using System.Numerics;

namespace Foundation.Tests;

public class TypeConverterTests : StorageTest
{
    [Theory]
    [InlineData(true, "1")]
    [InlineData(-42, "-42")]
    [InlineData(long.MinValue, "-9223372036854775808")]
    [InlineData(5f, "5")]
    [InlineData(0.05f, "0.05000")]
    [InlineData(-0.5f, "-0.50000")]
    [InlineData(0.7f, "0.70000")]
    [InlineData(0.3f, "0.30000")]
    [InlineData(12345678848f, "12345678848")]
    [InlineData(2d, "2.00000")]
    [InlineData(0.123456, "0.12345")]
    [InlineData(-5000000000.5, "-5000000000.50000")]
    [InlineData(1e30, "1E+30")]
    public void Stored_text_reads_back_and_stays_put<T>(T value, string text)
    {
        Assert.Equal(text, TypeConverter.Convert<T, string>(value));
        Assert.Equal(text, TypeConverter.Convert<T, string>(TypeConverter.Convert<string, T>(text)));
    }

    [Fact]
    public void Times_vectors_and_records_have_a_stored_text()
    {
        Stored_text_reads_back_and_stays_put(TimeSpan.FromSeconds(1.5), "1500");
        Stored_text_reads_back_and_stays_put(new DateTime(2024, 2, 29, 0, 0, 0, DateTimeKind.Utc), "2024-02-29T00:00:00.0000000Z");
        Stored_text_reads_back_and_stays_put(new Vector2(1, 0.5f), "1;0.50000");
        Stored_text_reads_back_and_stays_put(new Vector4(1, -2, 0, 3), "1;-2;0;3");
        Stored_text_reads_back_and_stays_put(new Reward { Item = "hat", Count = 2 }, """{"Item":"hat","Count":2}""");
    }

    [Theory]
    [InlineData("TRUE", true)]
    [InlineData("2", true)]
    [InlineData("-1", true)]
    [InlineData("0", false)]
    [InlineData(" 42 ", 42)]
    [InlineData("3.7", 3)]
    [InlineData("7.9", 7L)]
    [InlineData("1e3", 1000f)]
    [InlineData("5", 5d)]
    public void Text_is_read_leniently<T>(string text, T value) => Assert.Equal(value, TypeConverter.Convert<string, T>(text));

    [Theory]
    [InlineData("True", false)]
    [InlineData("yes", false)]
    [InlineData("1,000", 0)]
    [InlineData("abc", 0f)]
    [InlineData(null, 0)]
    public void Text_that_is_no_such_value_is_refused<T>(string? text, T zero)
    {
        Assert.False(TypeConverter.TryConvert(text, out T? value));
        Assert.Equal(zero, value);
        var refusal = Assert.Throws<InvalidOperationException>(() => TypeConverter.Convert<string?, T>(text));
        Assert.EndsWith($" failed for value {text ?? "null"}", refusal.Message);
    }

    [Fact]
    public void A_vector_needs_exactly_its_components()
    {
        Assert.False(TypeConverter.TryConvert("1", out Vector2 _));
        Assert.False(TypeConverter.TryConvert("1;2;3", out Vector2 _));
        Assert.False(TypeConverter.TryConvert("1;", out Vector2 _));
    }

    [Fact]
    public void Lists_and_enumerations_have_no_stored_text()
    {
        Assert.Throws<InvalidOperationException>(() => TypeConverter.TryConvert<List<int>, string>([], out _));
        Assert.Throws<InvalidOperationException>(() => TypeConverter.TryConvert("1", out int? _));
        Assert.False(TypeConverter.TryConvert(DayOfWeek.Friday, out string? _));
        Assert.Equal(["Enum conversion not implemented"], TakeProblems());
    }

    [Theory]
    [InlineData("7", typeof(int), 7)]
    [InlineData("abc", typeof(bool), false)]
    [InlineData(5L, typeof(int), 5)]
    [InlineData(0.7f, typeof(string), "0.7")]
    [InlineData(true, typeof(string), "1")]
    [InlineData(3, typeof(int), 3)]
    public void Types_known_only_at_run_time_convert_too(object value, Type type, object expected) =>
        Assert.Equal(expected, TypeConverter.Convert(value, type));

    [Fact]
    public void An_unknown_run_time_pair_gives_null_and_a_line_in_the_log()
    {
        Assert.Null(TypeConverter.Convert(new Reward(), typeof(int)));
        Assert.Single(TakeProblems());
    }

    sealed class Reward
    {
        public string Item = "";
        public int Count;
    }
}
