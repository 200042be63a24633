using System.Numerics;
using Core.Gameplay;

namespace Game.Tests.Gameplay.Attempts;

public sealed class CameraFitTests : AttemptTest
{
    [Fact]
    public void The_view_widens_until_the_tables_fit_and_narrows_again()
    {
        Play(TableOfWidth(8));
        float narrow = Controller.GameplayCamera!.FieldOfView;
        WriteLevel(2, TableOfWidth(22));
        Load(2);
        var camera = Controller.GameplayCamera;
        Assert.InRange(camera.FieldOfView, narrow + 5, 79);
        Assert.Equal(0.03f, camera.WorldToViewport(new Vector3(-11, 3, -1.6f)).X, 0.01f);
        Load(1);
        Assert.Equal(narrow, camera.FieldOfView);
    }

    [Fact]
    public void The_view_widens_for_a_tall_stack_and_for_the_way_of_a_lift()
    {
        Play("""
            {"Id": "Table_Rect", "Position": {"y": 3}, "Custom": {"w": 4, "d": 2, "moveY": {"min": 0, "max": 8}}},
            {"Id": "Log_5", "Position": {"y": 5.5}}
            """);
        Assert.InRange(Controller.GameplayCamera!.WorldToViewport(new Vector3(0, 16, 0)).Y, 0.84f, 0.88f);
    }

    /// <summary>It hangs beside the tables, where the window ends, or above them, where the level's number stands.</summary>
    [Theory]
    [InlineData(-6, 7)]
    [InlineData(0, 16)]
    public void The_view_holds_a_whole_pinata(float x, float y)
    {
        Play($$$"""
            {{{TableOfWidth(6)}}},
            {"Id": "Pinata", "Position": {"x": {{{x}}}, "y": {{{y}}} }, "Custom": {"pinataScale": 0.6}}
            """);
        var camera = Controller.GameplayCamera!;
        var paper = Toys.OfType<Pinata>().Single().Owner.GetAllBelow<Engine.Drawing.MeshRenderer>()
            .Where(static part => part.Owner.Name == "PinataSpike").Select(part => camera.WorldToViewport(part.Bounds.Center)).ToList();
        Assert.Equal(7, paper.Count);
        Assert.True(paper.Min(static place => place.X) > 0.05f && paper.Max(static place => place.Y) < 0.85f);
    }

    [Theory]
    [InlineData("""{"twoHeads": true, "rodLength": 8, "hammer2Scale": 0.6}""")]
    [InlineData("""{"rodLength": 14}""")]
    public void The_view_holds_a_hammer_wherever_it_swings(string custom)
    {
        Play($$$"""{{{TableOfWidth(6)}}}, {"Id": "Hammer", "Position": {"y": 14}, "Custom": {{{custom}}} }""");
        var camera = Controller.GameplayCamera!;
        var parts = Scenes.FindComponents<Hammer>().Single().Owner.Find("Body")!.GetAllBelow<Engine.Drawing.MeshRenderer>();
        var (left, top) = (1f, 0f);
        for (int frame = 0; frame < 3.5 * 60; frame++)
        {
            RunFrames(1);
            var places = parts.ConvertAll(part => camera.WorldToViewport(part.Bounds.Center));
            (left, top) = (MathF.Min(left, places.Min(static place => place.X)), MathF.Max(top, places.Max(static place => place.Y)));
        }

        Assert.True(left > 0.05f && top < 0.865f);
    }

    [Fact]
    public void The_view_follows_the_shape_of_the_window()
    {
        Play(TableOfWidth(14));
        RunFrames(1);
        var camera = Controller.GameplayCamera!;
        float first = camera.FieldOfView;

        Engine.Input.Screen.Resize(300, 1000);
        RunFrames(1);
        Assert.Equal(0.03f, camera.WorldToViewport(new Vector3(-7, 3, -1.6f)).X, 0.01f);

        Engine.Input.Screen.Resize(540, 960);
        RunFrames(1);
        Assert.Equal(first, camera.FieldOfView, 0.01f);
    }

    [Fact]
    public void A_table_that_never_fits_gets_the_widest_view()
    {
        Play(TableOfWidth(500));
        Assert.Equal(80, Controller.GameplayCamera!.FieldOfView);
        Assert.Contains("doesn't fit even at max FOV", Assert.Single(TakeProblems()));
    }

    static string TableOfWidth(int width) => $$$"""
        {"Id": "Table_Rect", "Position": {"y": 3}, "Custom": {"w": {{{width}}}, "d": 3.2}}, {"Id": "Can_2", "Position": {"y": 4}}
        """;
}
