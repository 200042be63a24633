using Engine.Loop;
using Engine.Objects;

namespace Engine.Tests.Objects;

public class ListenersTests : EngineTest
{
    [Fact]
    public void One_that_throws_keeps_no_other_from_hearing_of_the_end()
    {
        bool hasSaved = false;
        App.ExitToken.Register(static () => throw new InvalidOperationException("token"));
        App.Quitting += static () => throw new InvalidOperationException("oops");
        App.Quitting += () => hasSaved = true;
        App.Shutdown();
        Assert.True(hasSaved);
        Assert.Equal(["token", "oops"], TakeProblems());
    }

    [Fact]
    public void What_a_closing_screen_saves_comes_before_the_last_save()
    {
        new SceneObject("screen").Add<Screen>();
        string saved = "";
        App.Quitting += () => saved = Screen.State;
        App.Shutdown();
        Assert.Equal("closed", saved);
    }

    [Fact]
    public void Losing_the_focus_may_pause_the_program()
    {
        for (int i = 0; i < 3; i++) new SceneObject("screen").Add<Screen>();
        App.SetFocus(false);
        Assert.Equal("unfocused paused unfocused unfocused", Screen.State);
    }

    sealed class Screen : Component
    {
        public static string State { get; private set; } = "";

        public override void OnCreate() => State = "";

        public override void OnFocus(bool hasFocus)
        {
            State = $"{State} unfocused".TrimStart();
            App.SetPaused(true);
        }

        public override void OnPause(bool isPaused) => State += State.EndsWith("paused") ? "" : " paused";

        public override void OnDisable() => State = "closed";
    }
}
