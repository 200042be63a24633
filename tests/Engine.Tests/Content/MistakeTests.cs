using Engine.Content;
using Engine.Languages;
using Engine.Objects;

namespace Engine.Tests.Content;

public sealed class MistakeTests : ContentTest
{
    [Theory]
    [InlineData("<Objekt/>", "<Objekt> can't stand here; expected <Object> or <Use>.")]
    [InlineData("<Object nmae=\"x\"/>", "Object has no field \"nmae\"; did you mean \"name\"?")]
    [InlineData("<Object position=\"1 2\"/>", "Object.position is \"1 2\", but should be 3 numbers, or one for all.")]
    [InlineData("<Object layer=\"Defualt\"/>", "There is no layer \"Defualt\"; did you mean \"Default\"?")]
    [InlineData("<Object>hello</Object>", "<Object> can't hold the text \"hello\".")]
    [InlineData("<Object><SampleLable/></Object>", "There is no component \"SampleLable\"; did you mean \"SampleLabel\"?")]
    [InlineData("<Object><Gems/></Object>", "There is no component \"Gems\".")]
    [InlineData("<Object><SampleLabel txet=\"x\"/></Object>", "SampleLabel has no field \"txet\"; did you mean \"text\"?")]
    [InlineData("<Object><SampleLabel size=\"big\"/></Object>", "SampleLabel.size is \"big\", but should be a number.")]
    [InlineData("<Object><Sampler day=\"5\"/></Object>",
        "Sampler.day is \"5\", but should be one of Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday.")]
    [InlineData("<Object><Sampler numbers=\"1, x\"/></Object>", "Sampler.numbers is \"x\", but should be a whole number.")]
    [InlineData(
        "<Object><Sampler><Prizes><Coin/></Prizes></Sampler></Object>", "There is no Prize \"Coin\"; did you mean \"Coins\"?")]
    [InlineData("<Object><Sampler><MainPrize amount=\"3\"/></Sampler></Object>",
        "Sampler.mainPrize can't be written as an element with fields; expected the path of a Prize.")]
    [InlineData("<Object><Popup/></Object>",
        "SamplePopup.title is missing; expected the name of an object with a SampleLabel, or such an object named "
        + "\"m_title\" below.")]
    [InlineData("<Object><SampleLabel template=\"toys/Can\"/></Object>",
        "SampleLabel.template names \"toys/Can\", but there is no object of that name, nor a template.")]
    [InlineData(
        "<Object><Popup other=\"Buy\"/><Object name=\"Buy\"><Object name=\"m_title\"><SampleLabel/></Object></Object></Object>",
        "SamplePopup.other names \"Buy\", but there is no object with a Component of that name, nor a template; "
        + "did you mean \"Buy/m_title\"?")]
    [InlineData(
        "<Use template=\"toys/Can\"/>", "Use.template is \"toys/Can\", but there is no template of that path under content/.")]
    [InlineData(
        "<Use template=\"../../Can\"/>", "Use.template is \"../../Can\", but there is no template of that path under content/.")]
    [InlineData("<Use/>", "<Use> needs the path of a template, as in template=\"ui/Button\".")]
    [InlineData("<Object><SampleLabel pressed=\"Shop.Open\"/></Object>",
        "SampleLabel.pressed calls \"Shop.Open\", but there is no object \"Shop\".")]
    public void A_mistake_is_named_with_its_place_and_what_was_expected(string inside, string mistake)
    {
        Open("\n\n" + inside);
        Assert.Equal([$"content/scenes/Test.xml(3): {mistake}"], TakeProblems());
    }

    [Fact]
    public void All_mistakes_of_a_file_are_reported_and_the_rest_still_works()
    {
        Open("""
            <Object name="good" tag="Nobody">
              <SampleLabel size="x" text="kept"/>
              <Nonsense/>
              <SampleLabel colour="red"/>
            </Object>
            """);
        Assert.Equal(
            [
                "content/scenes/Test.xml(1): There is no tag \"Nobody\".",
                "content/scenes/Test.xml(3): There is no component \"Nonsense\".",
                "content/scenes/Test.xml(2): SampleLabel.size is \"x\", but should be a number.",
                "content/scenes/Test.xml(4): SampleLabel has no field \"colour\".",
            ],
            TakeProblems());
        Assert.Equal("kept", The<SampleLabel>().Text);
    }

    [Fact]
    public void A_bad_item_costs_a_list_nothing_else()
    {
        Open("<Object><Sampler numbers=\"1, x, 3\" prices=\"ball: 5, oops, hat: 7\"/></Object>");
        Assert.Equal(2, TakeProblems().Length);
        Assert.Equal([1, 3], (int[])The<Sampler>()["numbers"]!);
        Assert.Equal(["ball", "hat"], ((Dictionary<string, int>)The<Sampler>()["prices"]!).Keys);
    }

    [Fact]
    public void A_file_that_breaks_off_is_refused()
    {
        Write("half.xml", "<Object><Object");
        string? damaged = null;
        ContentFiles.OnDamaged = path => damaged = path;
        Assert.Null(Assets.Find<SceneObject>("half"));
        ContentFiles.OnDamaged = null;
        Assert.Equal("half.xml", damaged);
        Assert.StartsWith("content/half.xml(1): ", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void The_check_reads_every_file_and_knows_the_texts()
    {
        Write("strings/languages.json", "{\"languages\":{\"en\":\"English\"},\"tables\":[\"UI\"]}");
        Write("strings/en/UI.json", "{\"known\":\"Known\"}");
        Write("scenes/One.xml", "<Scene><Object><SampleLabel text=\"@known\"/><SampleLabel text=\"@unknown\"/></Object></Scene>");
        Write("a/Two.xml", "<SampleAsset level=\"x\"/>");
        Write("a/Three.xml", "<Nothing/>");
        Write("a/Four.xml", "<Curve>0 0, 1 1</Curve>");
        Localization.Initialize();
        Assert.Equal(4, ContentCheck.ReadEverything());
        Assert.Equal(
            [
                "content/a/Three.xml(1): There is no data asset \"Nothing\".",
                "content/a/Two.xml(1): SampleAsset.level is \"x\", but should be a whole number.",
                "content/scenes/One.xml(1): text is \"@unknown\", but no file of strings has that key.",
            ],
            TakeProblems());
    }

    [Theory]
    [InlineData("<Object><Broken</Object>")]
    [InlineData("")]
    [InlineData("\0\u0001 garbage")]
    [InlineData("<!DOCTYPE x [<!ENTITY a \"aaaa\">]><Object name=\"&a;\"/>")]
    [InlineData("<Unknown/>")]
    public void A_damaged_template_is_reported_and_its_place_stays_empty(string text)
    {
        Write("toys/Can.xml", text);
        Open("<Object><SampleLabel template=\"toys/Can\" text=\"kept\"/></Object>");
        string[] problems = TakeProblems();
        Assert.StartsWith("content/toys/Can.xml(1): ", problems[0]);
        Assert.Equal("content/scenes/Test.xml(1): SampleLabel.template is \"toys/Can\", which is damaged.", problems[1]);
        Assert.Equal("kept", The<SampleLabel>().Text);

        Assert.Null(Assets.Find<SceneObject>("toys/Can"));
        Assert.Empty(TakeProblems());
    }

    [Fact]
    public void A_template_that_uses_itself_is_reported()
    {
        Write("a.xml", "<Object><Use template=\"b\"/></Object>");
        Write("b.xml", "<Object><Use template=\"a\"/></Object>");
        Open("<Use template=\"a\"/>");
        Assert.Equal(["content/b.xml(1): The template \"a\" uses itself."], TakeProblems());
        Assert.NotNull(Scenes.FindObject("b"));
    }
}
