using Core.LiveOps.Journey;
using Engine.Content;

namespace Game.Tests.UI;

/// <summary>Base of tests that begin on the menu.</summary>
public abstract class HubTest : GameTest
{
    /// <summary>Strong references, since the asset cache drops what nobody references.</summary>
    static readonly List<SceneObject> s_templates = [];

    protected HubTest() => OpenMenu();

    protected static UIController Hub => UIController.Instance!;

    protected static IntVariable CurrentLevel => Variable.Get<IntVariable>("Int_CurrentLevel");

    protected static void OpenMenu()
    {
        CurrentLevel.Value = 12;

        // Otherwise the journey would pay the rungs of the skipped levels in the middle of the test.
        JourneyService.Instance.SetAnimatedThroughLevel(CurrentLevel.Value);
        Scenes.Load(UIController.SceneName, SceneLoadMode.Alone);
        RunFrames(3);
    }

    protected static void RunSeconds(double seconds) => RunFrames((int)(seconds * 60));

    /// <summary>Registers a template with one component under the path; all other paths load as usual.</summary>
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
