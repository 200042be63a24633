using Engine.Loop;
using Engine.Objects;

namespace Engine.Tests.Objects;

public sealed class SceneTests : EngineTest
{
    public SceneTests() => Scenes.Source = new TwoScenes();

    public override void Dispose()
    {
        Scenes.Source = null;
        base.Dispose();
    }

    [Fact]
    public void A_scene_reads_as_unloaded_once_asked_and_operations_end_in_order()
    {
        var events = new List<string>();
        void Loaded(Scene s, SceneLoadMode m) => events.Add("+" + s.Name);
        void Unloaded(Scene s) => events.Add("-" + s.Name);
        Scenes.Loaded += Loaded;
        Scenes.Unloaded += Unloaded;

        Scenes.Load("Menu", SceneLoadMode.Alone);
        Scenes.Load("Gameplay");
        RunFrames(2);
        Scenes.Unload("Gameplay");
        Assert.False(Scenes.IsLoaded("Gameplay"));
        Scenes.Load("Gameplay");
        RunFrames(2);

        Assert.True(Scenes.IsLoaded("Gameplay"));
        Assert.Equal(["+Menu", "+Gameplay", "-Gameplay", "+Gameplay"], events);
        Scenes.Loaded -= Loaded;
        Scenes.Unloaded -= Unloaded;
    }

    [Fact]
    public void What_is_kept_across_loads_survives_a_scene_loaded_alone()
    {
        Scenes.Load("Menu", SceneLoadMode.Alone);
        RunFrames(1);
        var kept = new SceneObject("kept");
        var lost = new SceneObject("lost");
        Scenes.KeepAcrossLoads(kept);
        Scenes.Load("Gameplay", SceneLoadMode.Alone);
        RunFrames(1);
        Assert.True(kept != null && kept.IsActive);
        Assert.True(lost == null);
        Assert.Equal("Gameplay", Scenes.Active.Name);
    }

    [Fact]
    public void Shaders_move_evenly_in_a_scene_of_a_game_that_has_been_open_for_weeks()
    {
        const int Weeks = 30 * 24 * 3600;
        // One second of the unscaled time, all of which the sound mixes.
        (Time.MaxDelta, Time.Scale, Time.PhysicsStep) = (1, Weeks, Weeks);
        RunFrames(1, 1);
        Time.Scale = 1;
        Scenes.Load("Menu", SceneLoadMode.Alone);
        RunFrames(1);
        float before = Time.SinceScene;
        RunFrames(1);
        Assert.Equal(FrameSeconds, Time.SinceScene - before, 1e-4);
    }

    [Fact]
    public void An_unknown_scene_is_reported()
    {
        Assert.Null(Scenes.Load("Nowhere"));
        Assert.Equal(["There is no scene named \"Nowhere\"."], TakeProblems());
    }

    sealed class TwoScenes : ISceneSource
    {
        public bool Exists(string sceneName) => sceneName is "Menu" or "Gameplay";

        public void Build(Scene scene) => Scenes.Move(SceneObject.CreateTemplate(scene.Name + " root"), scene);
    }
}
