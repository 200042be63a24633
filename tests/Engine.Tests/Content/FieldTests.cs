using System.Numerics;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Content;

public sealed class FieldTests : ContentTest
{
    public static TheoryData<string, string, object?> Values => new()
    {
        { "speed", "speed=\"2.5\"", 2.5f },
        { "count", "m_count=\"-3\"", -3 },
        { "text", "text=\"@common.continue\"", "@common.continue" },
        { "size", "size=\"1 2 -3.5\"", new Vector3(1, 2, -3.5f) },
        { "size", "size=\"2\"", new Vector3(2) },
        { "turn", "turn=\"90\"", Angles.FromEuler(0, 0, 90) },
        { "color", "color=\"#FF000080\"", Color.FromBytes(255, 0, 0, 128) },
        { "color", "color=\"sea.deep 50%\"", new Color(0, 0, 1, 0.5f) },
        { "day", "day=\"friday\"", DayOfWeek.Friday },
        { "sides", "sides=\"left, top\"", Sides.Left | Sides.Top },
        { "choice", "choice=\"true\"", true },
        { "choice", "", null },
        { "layers", "layers=\"Ball, Ground\"", new LayerMask(1 << 1 | 1 << 2) },
        { "numbers", "numbers=\"1, 2,3\"", new[] { 1, 2, 3 } },
        { "numbers", "", Array.Empty<int>() },
        { "points", "points=\"0 1, 2 3\"", new List<Vector2> { new(0, 1), new(2, 3) } },
        { "prices", "prices=\"coins: 3, gems: 5\"", new Dictionary<string, int> { ["coins"] = 3, ["gems"] = 5 } },
        { "value", "value=\"4 5\"", new Vector2(4, 5) }, // in a generic base class
        { "more", "more=\"4 5\"", new List<Vector2> { new(4, 5) } },
    };

    [Fact]
    public void Classes_are_found_while_another_thread_loads_more_of_them()
    {
        var loading = Task.Run(static () =>
        {
            for (int i = 0; i < 5000; i++) ContentTypes.Register(typeof(FieldTests).Assembly, "\n");
        });
        while (!loading.IsCompleted) Assert.Single(ContentTypes.Find(nameof(Sampler), typeof(Component)));
        Assert.Equal(TaskStatus.RanToCompletion, loading.Status);
    }

    [Theory]
    [MemberData(nameof(Values))]
    public void An_attribute_gives_a_field_its_value(string member, string attribute, object? value)
    {
        WriteProject();
        Open($"<Object><Sampler {attribute}/></Object>");
        Assert.Equal(value, The<Sampler>()[member]);
    }

    [Fact]
    public void A_field_of_a_type_parameter_may_stay_without_value() => Open("<Object><TextSampler/></Object>");

    [Fact]
    public void Records_lists_and_long_texts_are_elements()
    {
        Open("""
            <Object>
              <Sampler speed="3">
                <Text>A long story.</Text>
                <Prizes><Coins amount="5"/><Gems cut="star"/></Prizes>
                <PrizeOfDay><Coins key="Monday"/><Gems key="Sunday" amount="2"/></PrizeOfDay>
                <MainPrize><Gems amount="9"/></MainPrize>
                <Span to="5"/>
                <Numbers><Item>7</Item><Item>8</Item></Numbers>
              </Sampler>
            </Object>
            """);
        var sampler = The<Sampler>();
        Assert.Equal("A long story.", sampler["text"]);
        Assert.Equal(["5 Coins", "1 Gems star"], Texts("prizes"));
        Assert.Equal(["[Monday, 1 Coins]", "[Sunday, 2 Gems round]"], Texts("prizeOfDay"));
        Assert.Equal("9 Gems round", sampler["mainPrize"]!.ToString());
        Assert.Equal(new Span { From = 1, To = 5 }, sampler["span"]);
        Assert.Equal(["7", "8"], Texts("numbers"));

        IEnumerable<string?> Texts(string member) =>
            ((System.Collections.IEnumerable)sampler[member]!).Cast<object>().Select(static o => o.ToString());
    }

    [Theory]
    [InlineData("0 0, 0.5 1, 1 0", 0.5f, 1)]
    [InlineData("0 0 0, 1 1 2.5", 0.5f, 0.1875f)]
    [InlineData("flat 0 1, 1 0", 0.25f, 0.84375f)]
    [InlineData("straight 0 1, 1 0", 0.25f, 0.75f)]
    [InlineData("0.3", 5, 0.3f)]
    [InlineData("curves/fall", 0.5f, 0.25f)]
    public void Curves_are_written_as_keys_or_named(string text, float time, float value)
    {
        Write("curves/fall.xml", "<Curve>straight 0 0.5, 1 0</Curve>");
        Open($"<Object><Sampler curve=\"{text}\"/></Object>");
        Assert.Equal(value, ((Curve)The<Sampler>()["curve"]!).Evaluate(time), 1e-5f);
    }

    [Fact]
    public void Gradients_spread_their_colours_evenly_or_by_time()
    {
        Open("<Object><Sampler gradient=\"#000, 0.25 #FFF, #FFF0\"/></Object>".Replace("#FFF0", "#FFFFFF00"));
        var gradient = (Gradient)The<Sampler>()["gradient"]!;
        Assert.Equal([0, 0.25f, 1], gradient.Keys.ToArray().Select(static k => k.Time));
        Assert.Equal(0.5f, gradient.Evaluate(0.625f).A);
    }

    void WriteProject()
    {
        Write("palette.xml", "<Palette><Tones><Item name=\"sea\" base=\"#00F\" deep=\"#0000FF\"/></Tones></Palette>");
        Write("project.xml",
            "<ProjectSettings tags=\"Can, Box\"><Layers><Layer name=\"Ball\"/><Layer "
            + "name=\"Ground\"/></Layers></ProjectSettings>");
    }
}
