using Core.LiveOps.Journey;
using Engine.Assets;

namespace Game.Tests.UI;

/// <summary>Base of tests that begin on the menu.</summary>
public abstract class HubTest : GameTest
{
    /// <summary>Held here, since the cache of assets forgets what nobody holds.</summary>
    static readonly List<SceneObject> s_templates = [];

    protected HubTest()
    {
        CurrentLevel.Value = 12;

        // Or the journey pays the rungs of the skipped levels in the middle of the test.
        JourneyService.Instance.SetAnimatedThroughLevel(CurrentLevel.Value);
        Scenes.Load(UIController.SceneName, SceneLoadMode.Alone);
        RunFrames(3);
    }

    protected static UIController Hub => UIController.Instance!;

    protected static IntVariable CurrentLevel => Variable.Get<IntVariable>("Int_CurrentLevel");

    protected static void RunSeconds(double seconds) => RunFrames((int)(seconds * 60));

    /// <summary>Makes the path the name of a template with one component; all other paths load as ever.</summary>
    protected static string Template<T>(string path) where T : Component, new()
    {
        string folder = Path.Combine(Engine.Loop.App.DataFolder, "content");
        Directory.CreateDirectory(folder);
        File.WriteAllText(Path.Combine(folder, path + ".xml"), """<Use template="ui/Popup"/>""");
        ContentFiles.AddFolder(folder);
        var template = Assets.Load<SceneObject>(path);
        template.Add<T>();
        s_templates.Add(template);
        return path;
    }
}
