using Core;
using Core.LiveOps;
using Core.UI;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Widgets;

namespace Driver;

/// <summary>What the player sees and can do.</summary>
static class ScreenTopics
{
    [Topic("scenes", "the loaded scenes")]
    static IEnumerable<string> LoadedScenes() => Scenes.All.Where(scene => scene.IsLoaded).Select(scene => scene.Name);

    [Topic("screens", "the open screens and popups by the names of their objects")]
    public static IEnumerable<string> Screens()
    {
        var popups = Scenes.FindComponents<Popup>().Select(popup => popup.Owner);
        var names = HubScreens().Concat(popups).Where(screen => screen.IsActive).Select(screen => screen.Name);
        return (LoadingScreen.IsVisible ? names.Append(nameof(LoadingScreen)) : names).Distinct();
    }

    [Topic("flow", "the flow of the menu that is running")]
    static string? Flow() => MainSequenceService.HasInstance ? MainSequenceService.Instance.ExecutingSequence?.Name : null;

    [Topic("buttons", "what can be tapped now")]
    static IEnumerable<string> Buttons() => Scenes.FindComponents<Component>()
        .Where(component => component is IPointerClick or TextInput && component.IsActiveAndEnabled)
        .Select(component => component.Owner).Distinct()
        .Where(button => TouchTarget.FindObstacle(button) == null).Select(button => button.Name);

    [Topic("texts", "all that can be read now", OnRequest = true)]
    static IEnumerable<string> Texts() => OnScreen.Graphics().OfType<Text>().Select(OnScreen.Read);

    /// <summary>What keeps each flow of the menu shut that would open the screen.</summary>
    public static string WhyNot(string screen)
    {
        if (!MainSequenceService.HasInstance || UIController.Instance == null) return "";
        var queue = MainSequenceService.Instance;
        return string.Concat(queue.Flows.Where(OpensIt).Select(flow => $"; {flow.Attached!.Name} waits: {queue.WhyNot(flow)}"));

        bool OpensIt(MenuFlow flow) => flow.Attached is { } attached
            && attached.Opens.Any(slot => string.Equals(slot.Name, screen, StringComparison.OrdinalIgnoreCase));
    }

    static SceneObject[] HubScreens()
    {
        var hub = UIController.Instance;
        if (hub == null) return [];
        var built = Enum.GetValues<ScreenLayer>().SelectMany(layer => hub.LayerRoot(layer).Children.ToArray());
        return [hub.MainUI, hub.GameplayUI, .. built];
    }
}
